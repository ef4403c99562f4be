#pragma once
// A character in a simulation, with its position, its size, and tags that keep it from acting. All numbers are
// fixed-point, so that client and server compute the same results.
//
//     Character ada({New<BoundsComponent>(radius, height), New<TransformComponent>(position)});
//     Vector3<FixedPointNumber> beside = ada.TouchingPositionWith(other);
#include "core/numbers/FixedPointNumber.h"
#include "core/stats/PoolStat.h"
#include "core/vectors/Vector3.h"
#include "game/tags/TagCollection.h"

namespace Brackwen::Sim {

class ICharacterComponent {
public:
    static void Describe(DescriptionOf<ICharacterComponent>& type);
    virtual ~ICharacterComponent() = default;
};

class BoundsComponent final : public Object, public ICharacterComponent {
public:
    BoundsComponent() = default; // for deserialization
    BoundsComponent(FixedPointNumber radius, FixedPointNumber height) : BoundsComponent(radius, radius, height) {}
    BoundsComponent(FixedPointNumber radius, FixedPointNumber staticRadius, FixedPointNumber height)
        : BoundsComponent(radius, staticRadius, staticRadius, height) {}
    BoundsComponent(FixedPointNumber radius, FixedPointNumber staticRadius, FixedPointNumber traversalRadius,
                    FixedPointNumber height)
        : _height(height), _radius(radius), _staticRadius(staticRadius), _traversalRadius(traversalRadius) {}
    static void Describe(DescriptionOf<BoundsComponent>& type);

    FixedPointNumber Height() const noexcept { return _height; }
    FixedPointNumber Radius() const noexcept { return _radius; }
    FixedPointNumber StaticRadius() const noexcept { return _staticRadius; }       // radius while standing
    FixedPointNumber TraversalRadius() const noexcept { return _traversalRadius; } // radius while walking

private:
    FixedPointNumber _height, _radius, _staticRadius, _traversalRadius;
};

class TransformComponent final : public Object, public ICharacterComponent {
public:
    using Vector = Vector3<FixedPointNumber>;

    explicit TransformComponent(Vector position = {}, Vector rotation = {}, Vector scale = Vector::One,
                                Vector velocity = {})
        : Position(position), Rotation(rotation), Scale(scale), Velocity(velocity) {}
    static void Describe(DescriptionOf<TransformComponent>& type);

    Vector Position, Rotation, Scale, Velocity;
};

struct Steering {
    Vector3<FixedPointNumber> Velocity;
    bool IsActive = false;
    static void Describe(DescriptionOf<Steering>& type);
};

class Character final : public Object {
public:
    using Vector = Vector3<FixedPointNumber>;
    static constexpr uint32_t FlagIsHeroTeam = 1;
    static constexpr std::string_view LogChannel = "Character";
    static constexpr std::string_view cCantActTag = "cant_act", cCantSpecialTag = "cant_special";

    explicit Character(std::vector<Ref<ICharacterComponent>> components = {}) : _components(std::move(components)) {}
    static void Describe(DescriptionOf<Character>& type);

    bool CantAct() const { return Tags->Contains(std::string(cCantActTag)); }
    bool CantSpecial() const { return Tags->Contains(std::string(cCantSpecialTag)); }
    bool IsAlive() const { return Health && Health->Current() > 0; }
    int32_t TagCount(const std::string& name) const; // the number of objects that have set the tag

    // Both functions return the first component of the class, or null if there is none.
    Ref<TransformComponent> Transform() const { return Find<TransformComponent>(); }
    Ref<BoundsComponent> Bounds() const { return Find<BoundsComponent>(); }

    Vector DirTowards(const Character& other) const;
    // Returns the position in `direction` from the other character at which both touch, or are `offset` apart.
    Vector TouchingPositionWith(const Character& other, Vector direction, FixedPointNumber offset = {}) const;
    // Uses the direction from the other character to this one.
    Vector TouchingPositionWith(const Character& other, FixedPointNumber offset = {}) const;

    const Ref<TagCollection> Tags = New<TagCollection>();
    Ref<Core::Math::FPoolStat> Health;

private:
    template<class T> Ref<T> Find() const {
        for (const Ref<ICharacterComponent>& component : _components)
            if (Ref<T> found = component.As<T>()) return found;
        return {};
    }

    int32_t _totalLevel = 0;
    uint32_t _flags = 0;
    std::vector<Ref<ICharacterComponent>> _components;
};

} // namespace Brackwen::Sim
