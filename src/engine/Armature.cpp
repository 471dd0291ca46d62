/*
 * Plays a figure's movements and draws its bones. Each frame the elapsed time reaches `advance`,
 * which turns it into frames and walks from event to event, telling the handlers on the way.
 * `moved_` marks the placements as outdated, and `placed` works them out again when drawing or a
 * bone's position next asks for them. Since a handler may begin another movement or destroy the
 * figure, the life token and the count of plays are checked before the figure is touched again.
 */
#include "engine/Armature.hpp"

#include "engine/Loop.hpp"
#include "engine/Painter.hpp"
#include "engine/Still.hpp"

#include <fmt/format.h>

#include <algorithm>

namespace engine {

static constexpr double framesPerSecond = 60;
// The lengths of many frames add up to a little less than they should.
static constexpr double hair = 1e-3;

// --- Bones

const std::string& Bone::name() const
{
    return armature_->data_->bones[index_].name;
}

Vec2 Bone::position() const
{
    const Affine& transform = armature_->placed()[index_].transform;
    return {transform.x0, transform.y0};
}

Vec2 Bone::onScreen() const
{
    return armature_->toScreen(position());
}

Bone* Armature::findBone(const std::string& name)
{
    const int index = data_->boneIndex(name);
    return index < 0 ? nullptr : &bones_[static_cast<std::size_t>(index)];
}

Bone& Armature::bone(const std::string& name)
{
    if (Bone* const found = findBone(name)) return *found;
    throw Error(fmt::format("{}: armature '{}' has no bone '{}'", data_->file, data_->name, name));
}

// --- Building

Armature::Armature(const std::string& name) : data_(loop().armatures.get(name))
{
    build();
}

// A copy plays the same movement from frame 0 and without the handlers. Bones are built afresh
// rather than copied, because each points back to its own armature.
Armature::Armature(const Armature& other)
    : Widget(other),
      data_(other.data_),
      movement_(other.movement_),
      playing_(other.playing_),
      loop_(other.loop_),
      over_(other.over_),
      paused_(other.paused_),
      speed_(other.speed_)
{
    build();
    for (std::size_t i = 0; i < bones_.size(); ++i) bones_[i].replaced_ = other.bones_[i].replaced_;
}

std::shared_ptr<Node> Armature::clone() const
{
    return std::shared_ptr<Armature>(new Armature(*this));
}

static Affine placement(const Pose& pose)
{
    const float angle = -pose.rotation * radiansPerDegree;
    const float cosine = pose.rotation == 0 ? 1 : std::cos(angle);
    const float sine = pose.rotation == 0 ? 0 : std::sin(angle);
    return {cosine * pose.scale.x, sine * pose.scale.x, -sine * pose.scale.y,
            cosine * pose.scale.y, pose.at.x,           pose.at.y};
}

// The bone's origin is the zero point, so an anchor of 0.5, 0.5 puts a 40 by 20 picture at -20,
// -10.
static Rect pictureArea(const ArmatureData::Bone& bone, const Picture& picture)
{
    const Size size = picture.size();
    return {-bone.anchor.x * size.width, -bone.anchor.y * size.height, size.width, size.height};
}

void Armature::build()
{
    // With no movement set, `placed` gives the rest pose, which is what the area is measured from.
    const auto* const current = std::exchange(movement_, nullptr);
    Vec2 low{1e9f, 1e9f};
    Vec2 high{-1e9f, -1e9f};
    for (std::size_t i = 0; i < data_->bones.size(); ++i) {
        bones_.push_back(Bone(this, i));
        if (data_->bones[i].picture.area.width <= 0) continue;
        const Rect picture = pictureArea(data_->bones[i], data_->bones[i].picture);
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{picture.width, 0}, Vec2{0, picture.height},
                                  Vec2{picture.width, picture.height}}) {
            const Vec2 at = placed()[i].transform(Vec2{picture.x, picture.y} + corner);
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    if (low.x < high.x) area_ = {low.x, low.y, high.x - low.x, high.y - low.y};
    Widget::setSize({area_.width, area_.height});
    movement_ = current;
    // The placements worked out above are those at rest and must not be reused for the movement.
    moved_ = true;
    everyFrame([this](double seconds) { advance(seconds); });
}

// --- Playing

const ArmatureData::Movement* Armature::movementNamed(const std::string& name) const
{
    for (const auto& movement : *data_->movements)
        if (movement.name == name) return &movement;
    return nullptr;
}

void Armature::play(const std::string& movement, std::optional<bool> loop)
{
    const auto* const found = movementNamed(movement);
    // A figure without any movement has been complained about already.
    if (!found && !data_->movements->empty())
        complain(fmt::format("{}: armature '{}' has no movement '{}'", data_->file, data_->name,
                             movement));
    begin(found, movement, loop);
}

void Armature::play(std::size_t index, std::optional<bool> loop)
{
    if (index < data_->movements->size()) {
        const auto& movement = (*data_->movements)[index];
        return begin(&movement, movement.name, loop);
    }
    if (!data_->movements->empty())
        complain(
            fmt::format("{}: armature '{}' has no movement {}", data_->file, data_->name, index));
    begin(nullptr, {}, loop);
}

void Armature::begin(const ArmatureData::Movement* movement, const std::string& name,
                     std::optional<bool> loop)
{
    // If a handler called this, the `advance` that is still running sees the new count and leaves
    // the new movement alone until the next update.
    ++plays_;
    movement_ = movement;
    playing_ = name;
    loop_ = movement && loop.value_or(movement->loop);
    started_ = over_ = paused_ = false;
    frame_ = 0;
    nextEvent_ = 0;
    moved_ = true;
}

// Unlike `begin`, this leaves `started_` alone, so a start that was told isn't told again. A
// paused or finished movement goes on from here.
void Armature::goTo(int frame)
{
    if (!movement_) return;
    ++plays_;
    over_ = paused_ = false;
    frame_ = std::clamp(static_cast<float>(frame), 0.f, movement_->frames);
    nextEvent_ = 0;
    // Events before the frame are skipped, but one right on it is still to come: with events at 5,
    // 10 and 20, going to 10 leaves the one at 10 next.
    while (nextEvent_ < movement_->events.size() && movement_->events[nextEvent_].frame < frame_)
        ++nextEvent_;
    moved_ = true;
}

void Armature::tell(MovementEvent event)
{
    const std::string movement = playing_; // the handler may play something else
    guard([&] { movementHandler_(event, movement); });
}

void Armature::tell(const ArmatureData::Event& event)
{
    const auto kept = data_; // the event's text outlives a figure that is destroyed here
    guard([&] {
        frameHandler_({bones_[static_cast<std::size_t>(event.bone)], event.text,
                       static_cast<int>(event.frame)});
    });
}

void Armature::advance(double seconds)
{
    if (over_ || paused_) return;
    const std::weak_ptr<const void> alive = life();
    const int plays = plays_;
    // The life token has to be asked first: once the figure is destroyed, none of its members may
    // be read.
    const auto goesOn = [&] {
        return !alive.expired() && plays == plays_ && running() && !paused_ && !isStill(*this);
    };

    if (!std::exchange(started_, true)) {
        tell(MovementEvent::start);
        if (!goesOn()) return;
    }
    if (!movement_) return finishRound();
    double left = seconds * framesPerSecond * speed_ * movement_->speed;
    moved_ = true;
    while (true) {
        const double target = frame_ + left;
        const auto& events = movement_->events;
        // The step stops at each event on its way. From frame 8 with 5 frames left the target is
        // 13; an event at 10 is told with the figure at 10 and 3 left. It counts as passed before
        // it is told, so it doesn't come twice if the handler pauses.
        while (nextEvent_ < events.size() && events[nextEvent_].frame <= target + hair) {
            const auto& event = events[nextEvent_++];
            left = std::max(0.0, target - event.frame);
            frame_ = event.frame;
            moved_ = true;
            tell(event);
            if (!goesOn()) return;
        }
        // A handler that asked for a bone's position has used up the mark, so it is set again
        // before the frame changes.
        moved_ = true;
        if (target + hair < movement_->frames) {
            frame_ = target;
            return;
        }
        // What goes past the end is carried into the next round: a target of 32 in a movement of
        // 30 frames leaves 2.
        left = std::max(0.0, target - movement_->frames);
        frame_ = movement_->frames;
        finishRound();
        if (!goesOn() || over_) return;
    }
}

void Armature::finishRound()
{
    // Set before the end is told, so that the handler finds `playing` false and can begin the next
    // movement without having it undone.
    over_ = !loop_;
    if (over_) return tell(MovementEvent::complete);
    const std::weak_ptr<const void> alive = life();
    const int plays = plays_;
    tell(MovementEvent::loopComplete);
    // If the handler played something else or went to another frame, that frame must not be set
    // back to 0.
    if (alive.expired() || plays != plays_) return;
    frame_ = 0;
    nextEvent_ = 0;
}

// --- Where everything is now

static float eased(ArmatureData::Ease ease, float way)
{
    // Halfway, `in` gives 0.25, `out` 0.75 and `inOut` 0.5. `step` holds the last key's pose until
    // the next key is reached.
    switch (ease) {
    case ArmatureData::Ease::none: return way;
    case ArmatureData::Ease::in: return way * way;
    case ArmatureData::Ease::out: return way * (2 - way);
    case ArmatureData::Ease::inOut: return way * way * (3 - 2 * way);
    case ArmatureData::Ease::step: return 0;
    }
    return way;
}

// Rotation goes by the plain numbers, not the shorter way round: halfway from 350 to 10 is 180.
static Pose between(const Pose& from, const Pose& to, float way)
{
    return {from.at + (to.at - from.at) * way, from.rotation + (to.rotation - from.rotation) * way,
            from.scale + (to.scale - from.scale) * way,
            from.opacity + (to.opacity - from.opacity) * way};
}

// The key that a bone has passed last, and how it stands on its way to the next.
static std::pair<const ArmatureData::Key*, Pose> poseAt(const std::vector<ArmatureData::Key>& keys,
                                                        float frame)
{
    if (keys.empty()) return {nullptr, {}};
    // Among keys on the same frame the last one counts, as the search passes all that aren't
    // later. `next` is therefore strictly later than `last`, and the division below is never by
    // zero.
    const auto next = std::find_if(keys.begin(), keys.end(), [frame](const ArmatureData::Key& key) {
        return key.frame > frame;
    });
    if (next == keys.begin()) return {nullptr, next->pose};
    const ArmatureData::Key& last = *std::prev(next);
    if (next == keys.end()) return {&last, last.pose};
    const float way = (frame - last.frame) / (next->frame - last.frame);
    return {&last, between(last.pose, next->pose, eased(last.ease, way))};
}

const std::vector<Armature::Placed>& Armature::placed() const
{
    if (!moved_) return placed_;
    moved_ = false;
    placed_.resize(data_->bones.size());
    for (std::size_t i = 0; i < placed_.size(); ++i) {
        const ArmatureData::Bone& bone = data_->bones[i];
        Pose pose = bone.rest;
        placed_[i].picture = &bone.picture;
        if (movement_) {
            const auto& [key, apart] = poseAt(movement_->keys[i], static_cast<float>(frame_));
            // A movement's pose is relative to the rest: a rest rotation of 10 and a key's 20 make
            // 30, while scales and opacities are multiplied.
            pose = {pose.at + apart.at,
                    pose.rotation + apart.rotation,
                    {pose.scale.x * apart.scale.x, pose.scale.y * apart.scale.y},
                    pose.opacity * apart.opacity};
            if (key && key->picture) placed_[i].picture = &*key->picture;
        }
        placed_[i].opacity = pose.opacity;
        placed_[i].transform = placement(pose);
        // Parents come before their children, so the parent's entry is already in the armature's
        // space.
        if (bone.parent >= 0)
            placed_[i].transform =
                placed_[static_cast<std::size_t>(bone.parent)].transform * placed_[i].transform;
    }
    return placed_;
}

void Armature::draw(Painter& painter)
{
    const auto& placed = this->placed();
    for (std::size_t i = 0; i < placed.size(); ++i) {
        const Picture& picture = bones_[i].replaced_ ? *bones_[i].replaced_ : *placed[i].picture;
        if (picture.area.width <= 0 || placed[i].opacity <= 0) continue;
        const auto before = painter.enter(placed[i].transform, placed[i].opacity);
        // The area follows the picture being drawn, so one of another size still hangs by the
        // bone's anchor.
        painter.picture(picture, pictureArea(data_->bones[i], picture), tint());
        painter.leave(before);
    }
}

} // namespace engine
