#include "game/login/MenuLogin.hpp"

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/LoginScene.hpp"

using namespace engine;

MenuLogin::MenuLogin() : GameScene("MenuLogin")
{
    app.haveAroto = false;
    auto& picture = add(make<Image>(loop().pictures.file("splash/play_bg.png")));
    picture.setPosition(design.width / 2, design.height / 2);
}

std::shared_ptr<Scene> createLoginScene(bool)
{
    return make<MenuLogin>();
}
