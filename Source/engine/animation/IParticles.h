#pragma once
// The interface for starting and stopping a particle effect. The component that draws the particles implements it.
//
//     for (IParticles* effect : object.GetAllBelow<IParticles>()) effect->Play();

namespace Qz::Engine {

class IParticles {
public:
    virtual ~IParticles() = default;
    virtual bool IsPlaying() const = 0;
    virtual void Play() = 0;
    virtual void Stop() = 0; // existing particles stay until they expire
    virtual void SetScale(float scale) = 0;
};

} // namespace Qz::Engine
