#pragma once
// Content of other features that rooms, adventures and collections name. They need no more of it than that it is there.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoBotSettings final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBotSettings>& type);
};

class ProtoScheduledEvent final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoScheduledEvent>& type);
};

class ProtoBonusRound final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBonusRound>& type);
};

class ProtoFTUESequence final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoFTUESequence>& type);
};

} // namespace Brackwen::Sim::Proto
