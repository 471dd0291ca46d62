/*
 * Shows a question with two ways out: the veil and the cancel button close it, while the confirm
 * button runs the asker's callback and nothing else. openRecharge leads on to the screen that
 * sells diamonds.
 */
#include "game/shop/UIShopRechargeConfirmWin.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/overlay/Toasts.hpp"

UIShopRechargeConfirmWin::UIShopRechargeConfirmWin(const std::string& question, Reason reason,
                                                   std::function<void()> doBack)
    : Screen("RechargeConfirmWin.ExportJson")
{
    get<Label>("tipMessage").setText(question);
    // For the other reasons the picture from the layout stays.
    if (reason == Reason::diamonds)
        get<Image>("reason").setPicture(loop().pictures.frame("diamond.png"));
    for (const char* const way : {"veil", "cancleBtn"}) get<Widget>(way).onTap([this] { exit(); });
    get<Widget>("confirmBtn").onTap(std::move(doBack));
}

void openRecharge(Screen& opener)
{
    if (!app.canRecharge)
        PublicApi::setErrorNoticeMessage("尚未开启充值", "#WHEAT");
    else
        openWay(opener, doors::recharge);
}
