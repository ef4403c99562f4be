#pragma once
// Plays a game without a display or a person: on its own clock, as fast as the machine can, with fingers that are moved
// by code. Stage.h has the VirtualPlayer for tests.
//
//     player.Play(2.5);                               // seconds, in frames of 10 ms, not drawn
//     player.Tap("Card/Spaces/Space3");               // taps its centre; an object that covers it takes the tap
//     WritePng("seen.png", player.Picture());
#include "engine/render/Window.h"
#include "engine/ui/Screen.h"
#include "runtime/time/ManualClock.h"

#include <memory>

namespace Qz::Engine {

class VirtualPlayer {
public:
    explicit VirtualPlayer(DateTime start = DateTime::UnixEpoch) : Clock(start) {}
    VirtualPlayer(const VirtualPlayer&) = delete;
    virtual ~VirtualPlayer();

    ManualClock Clock;

    void Play(double seconds);
    void Frame(double seconds = 0.01);

    // Finds an object by its path below Top(), or Top() itself if the path is empty. Throws if there is none.
    SceneObject& Find(const std::string& path) const;
    template<class T> T& Get(const std::string& path) const {
        if (T* found = Find(path).Get<T>()) return *found;
        throw KeyNotFoundException(path + " has no " + std::string(TypeOf<T>().Name()) + ".");
    }

    void Tap(const std::string& path); // plays until the tap is delivered
    void Press(const std::string& path, int32_t finger = 0);
    void Drag(Vec2 pixels, double seconds = 0.2, int32_t finger = 0); // moves a finger that is down
    void Release(int32_t finger = 0);

    Bitmap Picture(); // plays one more frame, and returns its picture

protected:
    // Top() and Seen() may return other objects after any frame.
    virtual SceneObject& Top() const = 0;
    virtual Screen& Seen() const = 0;
    virtual void NextFrame() = 0;

private:
    Vec2 _fingers[10];
    std::unique_ptr<Window> _window; // opened for the first picture
    std::unique_ptr<Batch> _batch;
};

} // namespace Qz::Engine
