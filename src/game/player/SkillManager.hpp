#pragma once

#include "game/player/SkillData.hpp"
#include "game/player/SkillDetail.hpp"
#include "game/player/SkillSlots.hpp"

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace pb {
class CardPB;
class CardSkillDetailResponse;
class CardSkillListResponse;
class SkillUnlockResponse;
class SkillUpgradeResponse;
} // namespace pb

// The skills of every hero, and what the next step of each would take once the server has been
// asked. The same skill records stand on the cards, so what changes here is seen there.
class SkillManager
{
public:
    struct Slot
    {
        std::shared_ptr<SkillData> info;
        std::optional<SkillDetail> define;
    };
    using Skills = SkillSlots<Slot>;

    void setSkillCard(const pb::CardPB& card);
    void setSkillList(const pb::CardSkillListResponse& reply);
    void setSkillDetail(const pb::CardSkillDetailResponse& reply);
    void updateSkillInfo(int card_type, const pb::SkillPB& skill);

    SkillSlots<std::shared_ptr<SkillData>> getSkillInfo(int card_type) const;
    // Nothing for a hero that is not known.
    Skills* getSkillDetail(int card_type);

    // 1 for success, else the error's code.
    template <class Reply>
    void skillUnlockResult(const Reply& reply)
    {
        unlockResult = resultOf(reply.response().result(), reply.response().error());
    }
    template <class Reply>
    void skillUpgradeResult(const Reply& reply)
    {
        upgradeResult = resultOf(reply.response().result(), reply.response().error());
    }
    int getSkillUnlockResult() const { return unlockResult; }
    int getSkillUpgradeResult() const { return upgradeResult; }

    // False while the server is busy with an unlock or an upgrade.
    void setCanSkillUnlock(bool can) { canSkillUnlock = can; }
    bool getCanSkillUnlock() const { return canSkillUnlock; }

    std::string skillBookIconPath(int item) const;
    std::string skillBookUnlockIconPath(int item) const;

private:
    int resultOf(int result, int error);

    std::map<int, Skills> skillList; // by card type
    int unlockResult = 0;
    int upgradeResult = 0;
    bool canSkillUnlock = true;
};
