#include "game/characters/Character.h"

#include "core/vectors/Normal.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim {

void ICharacterComponent::Describe(DescriptionOf<ICharacterComponent>&) {}

void BoundsComponent::Describe(DescriptionOf<BoundsComponent>& type) {
    using Self = BoundsComponent;
    type.Implements<ICharacterComponent>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _height, _radius, _staticRadius, _traversalRadius)
}

void TransformComponent::Describe(DescriptionOf<TransformComponent>& type) {
    using Self = TransformComponent;
    type.Implements<ICharacterComponent>();
    QZ_EACH(QZ_RECORD_FIELD, Position, Rotation, Scale, Velocity)
}

QZ_RECORD(Steering, Velocity, IsActive)

void Character::Describe(DescriptionOf<Character>& type) {
    using Self = Character;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _totalLevel, _flags, _components)
}

int32_t Character::TagCount(const std::string& name) const {
    const Ref<Tag> tag = Tags->Get(name);
    return tag ? tag->OwnerCount() : 0;
}

Character::Vector Character::DirTowards(const Character& other) const {
    return Normal(other.Transform()->Position - Transform()->Position);
}

Character::Vector Character::TouchingPositionWith(const Character& other, Vector direction,
                                                  FixedPointNumber offset) const {
    const FixedPointNumber distance = offset + Bounds()->StaticRadius() + other.Bounds()->Radius();
    return other.Transform()->Position + Normal(direction) * distance;
}

Character::Vector Character::TouchingPositionWith(const Character& other, FixedPointNumber offset) const {
    return TouchingPositionWith(other, Transform()->Position - other.Transform()->Position, offset);
}

} // namespace Brackwen::Sim
