#pragma once
// Base class of models. A model holds one part of the host's replies. The machine's configuration names the model's
// class and its path in the reply.
//
//     class RespinModelStrategy final : public AModelStrategy {
//     public:
//         static void Describe(DescriptionOf<RespinModelStrategy>& type);
//         std::optional<int32_t> NumRespins;                         // read from the reply's member "NumRespins"
//         bool IsClearedByReplies() const override { return true; }
//         void ProcessData() override { Game().Values.Set("RespinsRemaining", NumRespins.value_or(0)); }
//     };
//     QZ_REPLY(RespinModelStrategy, AModelStrategy, NumRespins)      // in the .cpp file; also listed in ModelTypes.cpp
//
// A reply contains the model if it has at least one of the model's members. Numbers and flags that replies may omit
// must be std::optional. If a model has a plain number or flag, every reply counts as containing that model.
#include "engine/ui/DescribeComponent.h"
#include "runtime/time/DateTime.h"
#include "slots/Names.h"

#define QZ_REPLY(TYPE, BASE, ...) QZ_COMPONENT(TYPE, BASE __VA_OPT__(, ) __VA_ARGS__)
// Like QZ_REPLY, but also exposes the computed members MADE to scripts.
#define QZ_REPLY_AND(TYPE, BASE, MEMBERS, MADE)                                                                        \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self = TYPE;                                                                                             \
        type.Base<BASE>();                                                                                             \
        if constexpr (!std::is_abstract_v<TYPE>) type.Constructor<>();                                                 \
        QZ_EACH(QZ_RECORD_FIELD, QZ_WITHOUT_PARENS MEMBERS)                                                            \
        QZ_EACH(QZ_MADE_OF_REPLY, QZ_WITHOUT_PARENS MADE)                                                              \
    }
#define QZ_MADE_OF_REPLY(NAME) type.Property(#NAME, [](const ::Qz::Ref<Self>& self) { return self->NAME; });

namespace ZodaDerira2 {

class SlotGame;

class AModelStrategy : public Object {
public:
    static void Describe(DescriptionOf<AModelStrategy>&) {}

    virtual bool IsClearedByReplies() const { return false; } // if false, the model stays until a reply replaces it
    virtual bool IsReadFromLastPath() const { return false; } // if false, the first path that has data is used

    // Called before ProcessData() with the model that this one replaces, or null.
    virtual void ProcessPreviousData(const Ref<AModelStrategy>&) {}
    // Called after the entire reply has been read. Models are processed in the order of the configuration.
    virtual void ProcessData() {}
    virtual void ClearData() {}
    virtual Ref<AModelStrategy> TranslateData() { return {}; } // returns a second model derived from this one, or null

    SlotGame& Game() const { return *_game; }
    DateTime RequestTime; // when the request was sent

private:
    friend class ComponentModel;
    SlotGame* _game = nullptr;
};

} // namespace ZodaDerira2
