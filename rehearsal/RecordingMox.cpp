/*
 * Stands in for the phone's services: calls are noted or kept as an outcome, and answers come from
 * fields that the test fills in beforehand. Where the game passes a callback, it is posted to the
 * loop and so runs after the call has returned, as a real service's would.
 */
#include "rehearsal/RecordingMox.hpp"

#include "engine/Loop.hpp"

#include <algorithm>
#include <cstdlib>

namespace engine {

const RecordingRData::Told* RecordingRData::last(std::string_view what) const
{
    // Searched from the end, so the latest of several equal entries is found. The pointer holds
    // only until the next tell(), which may move the entries.
    const auto found = std::find_if(told.rbegin(), told.rend(),
                                    [what](const Told& one) { return one.what == what; });
    return found == told.rend() ? nullptr : &*found;
}

void RecordingRData::tell(std::string_view what, const Values& values)
{
    told.push_back({std::string(what), values});
}

void RecordingRData::login(std::string_view with, LoggedIn then)
{
    tell(with, {});
    const auto answer = logins.find(with);
    // The login is copied, so a later change to the map doesn't alter an answer that is under way.
    if (answer != logins.end()) loop().post([then, login = answer->second] { then(login); });
}

void RecordingRData::submitVerificationCode(const std::string& country, const std::string& phone,
                                            const std::string& code, Then<bool> accepted)
{
    tell("submitVerificationCode", {country, phone, code});
    loop().post([accepted, right = code == rightCode] { accepted(right); });
}

void RecordingLogins::commitSMSCode(const std::string& code, const std::string&)
{
    // The rest of the outcome comes from next, but whether it is accepted depends on the code
    // alone.
    outcome_ = next;
    outcome_.accepted = code == rightCode;
    if (!outcome_.accepted) outcome_.error = "验证码错误";
}

void RecordingStore::buy(const std::string& goods, Then<const std::string&> then)
{
    bought.push_back(goods);
    if (!receipt.empty()) loop().post([then, paper = receipt] { then(paper); });
}

template <class Double, class Service>
static Double& install(std::unique_ptr<Service>& place)
{
    auto service = std::make_unique<Double>();
    // The reference stays good after the move, since only the pointer changes hands, but no longer
    // than the service stays in its place.
    Double& installed = *service;
    place = std::move(service);
    return installed;
}

RecordingMox::RecordingMox(std::unique_ptr<engine::Native> native)
    : Mox(std::move(native)),
      data(install<RecordingRData>(RData)),
      logins(install<RecordingLogins>(loginQQManager)),
      pushes(install<RecordingPushes>(localPushManager)),
      store(install<RecordingStore>(Store))
{
    showsTraffic = std::getenv("TRAFFIC") != nullptr;
}

} // namespace engine
