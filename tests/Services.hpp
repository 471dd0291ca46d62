/*
 * Sets up the client's services with a hand-driven clock, a folder of their own and a server made
 * of a function. A request goes through the recording sender to the local one, which notes the
 * path and calls whatever function the test has put in place by then. Time moves only when a test
 * passes it.
 */
#pragma once

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rehearsal/RecordingMox.hpp"

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <unistd.h>

// All of the client's services on a device of their own, before a server that answers as the test
// says.
class Services : public testing::Test
{
protected:
    using Reply = engine::LocalSender::Reply;

    Services()
    {
        // The process id can come round again, so what an earlier run left under the same name is
        // removed first.
        std::filesystem::remove_all(folder_);
        loop_.files.setWritable(folder_);
        loop_.files.searchGame();
        app.server = "http://server";
        for (const App::Step& step : app.build()) step.run();
    }
    ~Services() override
    {
        app.clear();
        std::filesystem::remove_all(folder_);
    }

    void pass(double seconds)
    {
        // Goes in whole tenths: 0.25 seconds become three frames and 0.3 seconds.
        for (double passed = 0; passed < seconds; passed += 0.1) {
            clock_.advance(0.1);
            loop_.frame();
        }
    }

    std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("services-" + std::to_string(getpid()));
    std::unique_ptr<engine::ManualClock> ownClock_ = std::make_unique<engine::ManualClock>();
    // Bound before the next member takes the clock over; the order of these three members matters.
    engine::ManualClock& clock_ = *ownClock_;
    engine::Loop loop_{std::move(ownClock_)};
    std::function<Reply(const std::string& path, const std::string& request)> server_ =
        [](const std::string&, const std::string&) { return Reply{}; };
    std::vector<std::string> asked_; // paths
    engine::RecordingMox mox_{std::make_unique<engine::LocalSender>(
        [this](const std::string& path, const std::string& request) {
            asked_.push_back(path);
            return server_(path, request);
        })};
};
