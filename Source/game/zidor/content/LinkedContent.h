#pragma once
// Content of other features that rooms name. Rooms need no more of it than that it is there.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoAdventurePoint final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoAdventurePoint>& type);
};

class ProtoBotSettings final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBotSettings>& type);
};

class ProtoScheduledEvent final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoScheduledEvent>& type);
};

class ProtoStickerCollection final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoStickerCollection>& type);
};

} // namespace Brackwen::Sim::Proto
