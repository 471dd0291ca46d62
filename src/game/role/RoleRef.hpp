#pragma once

#include <memory>

class RoleSprite;

// Remembers a figure without keeping it. One that is gone counts as dead.
class RoleRef
{
public:
    RoleRef() = default;
    RoleRef(RoleSprite* role);
    RoleRef(RoleSprite& role) : RoleRef(&role) {}

    // Nothing once it is gone, though it may be dead and still lie there.
    RoleSprite* get() const { return life_.expired() ? nullptr : role_; }
    RoleSprite* living() const;
    // Whether somebody was meant at all.
    bool given() const { return role_; }
    // Somebody was, and is no more.
    bool lost() const { return role_ && !living(); }

private:
    RoleSprite* role_ = nullptr;
    std::weak_ptr<const void> life_;
};
