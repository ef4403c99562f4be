#pragma once
// An effect of particles, as whoever starts and stops it sees it. The component that draws them is one.
//
//     for (IParticles* effect : object.GetAllBelow<IParticles>()) effect->Play();

namespace Qz::Engine {

class IParticles {
public:
    virtual ~IParticles() = default;
    virtual bool IsPlaying() const = 0;
    virtual void Play() = 0;
    virtual void Stop() = 0; // what flies already goes on to its end
    virtual void SetScale(float scale) = 0;
};

} // namespace Qz::Engine
