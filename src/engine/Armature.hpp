#pragma once

#include "engine/Armatures.hpp"
#include "engine/Widget.hpp"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

class Armature;

// A part of a figure.
class Bone
{
public:
    const std::string& name() const;
    // Where it is now, in the armature's space and on the screen.
    Vec2 position() const;
    Vec2 onScreen() const;

    // Puts another picture in the place of its own, in all movements.
    void show(Picture picture) { replaced_ = std::move(picture); }
    void hide() { replaced_ = Picture{}; }
    void showOwn() { replaced_.reset(); }

private:
    friend class Armature;
    Bone(const Armature* armature, std::size_t index) : armature_(armature), index_(index) {}

    const Armature* armature_;
    std::size_t index_;
    std::optional<Picture> replaced_;
};

enum class MovementEvent
{
    start,
    complete,
    loopComplete
};

// What a movement says on its way, such as "hit", and the bone and frame it was said at.
struct FrameEvent
{
    const Bone& bone;
    const std::string& text;
    int frame;
};

// A figure of bones that plays its movements, 60 frames a second. Its feet stand at its position.
// Events come while it is updated, never from inside `play`: first the movement's start, then what
// happens in it, each once and in order however long a frame took, then its end. While a handler
// runs the figure stands as it does at that event; the handler may play something else, remove the
// figure or destroy it.
class Armature : public Widget
{
public:
    explicit Armature(const std::string& name);

    // Loops as the movement says, unless told. One that the figure lacks is over at once, so that
    // whoever waits for its end goes on.
    void play(const std::string& movement, std::optional<bool> loop = {});
    void play(std::size_t index, std::optional<bool> loop = {});
    // Goes on playing from this frame of the current movement.
    void goTo(int frame);
    // Stands on its frame until it may go on, or is told to play.
    void setPaused(bool paused) { paused_ = paused; }
    void setSpeed(float speed) { speed_ = speed; }
    float speed() const { return speed_; }

    const std::string& movement() const { return playing_; } // the one played last
    int frame() const { return static_cast<int>(frame_); }
    bool playing() const { return !over_ && !paused_; }
    bool hasMovement(const std::string& name) const { return movementNamed(name); }

    void onMovement(std::function<void(MovementEvent, const std::string& movement)> handler)
    {
        movementHandler_ = std::move(handler);
    }
    void onFrame(std::function<void(const FrameEvent&)> handler)
    {
        frameHandler_ = std::move(handler);
    }

    // `find` may give nothing; `bone` throws an error that names what is missing.
    Bone* findBone(const std::string& name);
    Bone& bone(const std::string& name);

    const std::string& armatureName() const { return data_->name; }
    // What its pictures cover at rest.
    Rect area() const override { return area_; }

protected:
    Armature(const Armature& other);
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    friend class Bone;
    struct Placed
    {
        Affine transform; // in the armature's space
        float opacity = 1;
        const Picture* picture = nullptr;
    };

    void build();
    void begin(const ArmatureData::Movement* movement, const std::string& name,
               std::optional<bool> loop);
    const ArmatureData::Movement* movementNamed(const std::string& name) const;
    void advance(double seconds);
    void finishRound();
    void tell(MovementEvent event);
    void tell(const ArmatureData::Event& event);
    const std::vector<Placed>& placed() const;

    std::shared_ptr<const ArmatureData> data_;
    std::vector<Bone> bones_;
    Rect area_;

    const ArmatureData::Movement* movement_ = nullptr;
    std::string playing_;
    bool loop_ = false;
    bool started_ = false;
    bool over_ = true;
    bool paused_ = false;
    float speed_ = 1;
    double frame_ = 0;
    std::size_t nextEvent_ = 0;
    int plays_ = 0; // how often something else was begun

    Handler<MovementEvent, const std::string&> movementHandler_;
    Handler<const FrameEvent&> frameHandler_;

    mutable std::vector<Placed> placed_;
    mutable bool moved_ = true;
};

} // namespace engine
