#pragma once
// Plays a game without a display or a user: with a simulated clock, simulated fingers, and as fast as possible. Stage.h
// has the VirtualPlayer for tests.
//
//     player.Play(2.5);                               // 2.5 seconds, in frames of 10 ms, without drawing
//     player.Tap("Card/Spaces/Space3");               // taps its centre; an object in front of it would get the tap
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

    void Tap(const std::string& path); // returns after the tap has been handled
    void Press(const std::string& path, int32_t finger = 0);
    void Drag(Vec2 pixels, double seconds = 0.2, int32_t finger = 0); // moves a finger that is already pressed
    void Release(int32_t finger = 0);

    Bitmap Picture(); // draws the next frame, and returns its pixels

protected:
    // Top() and CurrentScreen() may return different objects after each frame.
    virtual SceneObject& Top() const = 0;
    virtual Screen& CurrentScreen() const = 0;
    virtual void NextFrame() = 0;

private:
    Vec2 _fingers[10];
    std::unique_ptr<Window> _window; // created for the first picture
    std::unique_ptr<Batch> _batch;
};

} // namespace Qz::Engine
