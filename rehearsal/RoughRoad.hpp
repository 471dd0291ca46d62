#pragma once

#include "rehearsal/LocalSender.hpp"
#include "server/Server.hpp"

#include <functional>
#include <random>
#include <string>

// The road to the server as it is in a tunnel or on a launch day: requests and answers get lost or
// come late, the server refuses, has too much to do or is under repair. A lot decides on each.
class RoughRoad
{
public:
    using Tell = std::function<void(const std::string&)>;

    // Whatever happens on the road is told.
    RoughRoad(server::Server& server, std::mt19937& luck, Tell tell);

    // How many of the requests meet with trouble, from 0 to 1.
    void setRoughness(double share) { roughness_ = share; }
    void setMaintenance(bool maintenance) { maintenance_ = maintenance; }

    engine::LocalSender::Reply carry(const std::string& path, const std::string& request);

    // Nothing is on its way any more.
    bool quiet() const;
    // The server may have done something that the device has never heard of.
    bool hasLostAnswers() const { return lostAnswers_; }
    void loseTrack() { lostAnswers_ = true; }
    // While the game is left, answers stay where they are.
    void standStill(double seconds) { lastArrival_ += seconds; }
    void forgetLostAnswers() { lostAnswers_ = false; }

private:
    double draw(double below);

    server::Server& server_;
    std::mt19937& luck_;
    Tell tell_;
    double roughness_ = 0;
    bool maintenance_ = false;
    bool lostAnswers_ = false;
    double lastArrival_ = 0;
};
