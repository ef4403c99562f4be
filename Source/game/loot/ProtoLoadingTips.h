#pragma once
// The tips that are shown while the game is loading.
//
//     "loading_tip_config": {"meta_tips": {"roll_strategy": "SelectAll",
//                                          "table_entries": [{"message": "Daub faster!"}]}}
//
//     const auto tips = resolver->GetByID<ProtoLoadingTips>(HardCodedProtoIDs::LoadingTips);
//     for (const Ref<ProtoLoadingTipMessage>& tip : tips->MetaTips->Roll(factory, context)) …     // ProtoRandomTable.h
#include "content/ProtoObject.h"
#include "game/SimContext.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Proto {

template<class TContext, class TResult> class ProtoRandomTable;

class ILoadingTipContext : public ISimContext<MetaSimulation>, public IRandomContext {
public:
    static void Describe(DescriptionOf<ILoadingTipContext>& type);
};

class ProtoLoadingTipMessage : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoLoadingTipMessage>& type);

    std::string Message;
};

class ProtoLoadingTips : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoLoadingTips>& type);

    Ref<ProtoRandomTable<ILoadingTipContext, ProtoLoadingTipMessage>> MetaTips;
};

} // namespace Brackwen::Sim::Proto
