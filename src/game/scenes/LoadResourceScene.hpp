#pragma once

#include "engine/Scene.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// What a scene needs before it can be shown: files by their kinds, and questions to the server.
struct ResourceTable
{
    struct Armature
    {
        std::string png;
        std::string plist;
        std::string json;
    };
    // Asks something, and says when the answer is there.
    using Api = std::function<void(std::function<void()> done)>;

    std::vector<std::string> image;
    std::vector<std::string> audio;
    std::vector<std::string> effect;
    std::vector<Armature> armature;
    std::vector<Api> api;
    std::vector<std::string> plist; // without their endings, here and below
    std::vector<Armature> armaturex;
    std::vector<std::string> plistx;
    std::vector<std::string> effectaudio;
};

// Stands between two scenes: lets go of what the last one showed, loads what the next one needs,
// one thing a frame, and asks the server. Meanwhile the player reads a tip.
class LoadResourceScene : public GameScene
{
public:
    static std::shared_ptr<LoadResourceScene>
    create(const std::string& sceneType, ResourceTable table, std::function<void()> finished);

    LoadResourceScene(std::string sceneType, ResourceTable table, std::function<void()> finished);

private:
    void showTip();
    void clearRes();
    void plan(const ResourceTable& table);
    void addTexture(const std::string& path);
    void update();
    void countPictures();
    void ask(const ResourceTable::Api& api);
    void offerRetry(const ResourceTable::Api& api);
    void loadingCallBack();
    void loadFinished();

    Screen& layout_;
    engine::Node& sparks_; // fly from the end of the bar
    std::string type_;
    std::function<void()> finished_;
    std::vector<std::function<void()>> steps_; // one a frame; empty ones only take their time
    std::size_t next_ = 0;
    std::vector<std::string> reading_; // pictures that count once they are there
    std::size_t total_ = 0;
    std::size_t loaded_ = 0;
    bool waiting_ = false;
    int retries_ = 0;
    engine::TimerHandle updates_;
    engine::TimerHandle patience_;
};
