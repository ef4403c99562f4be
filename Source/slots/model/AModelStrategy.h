#pragma once
// One part of the host's replies, as an object. A configuration names the class, and where in a reply that part is.
//
//     class RespinModelStrategy final : public AModelStrategy {
//     public:
//         static void Describe(DescriptionOf<RespinModelStrategy>& type);
//         std::optional<int32_t> NumRespins;                         // the members of the reply, by name
//         bool IsClearedByReplies() const override { return true; }
//         void ProcessData() override { Game().Values.Set("RespinsRemaining", NumRespins.value_or(0)); }
//     };
//     QZ_REPLY(RespinModelStrategy, AModelStrategy, NumRespins)      // in the .cpp file; and a line in ModelTypes.cpp
//
// A reply contains the model if it has at least one of the model's members. Numbers and flags that may be missing must
// be std::optional: with a plain one, every reply counts as containing the model.
#include "engine/ui/DescribeComponent.h"
#include "runtime/time/DateTime.h"
#include "slots/Names.h"

#define QZ_REPLY(TYPE, BASE, ...) QZ_COMPONENT(TYPE, BASE __VA_OPT__(, ) __VA_ARGS__)
// Like QZ_REPLY, but scripts can also read the members MADE, which the model computes.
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

    virtual bool IsClearedByReplies() const { return false; } // if false, it stays until a reply replaces it
    virtual bool IsReadFromAllPaths() const { return false; } // if false, only from the first path that has data

    // Called before ProcessData(), with the model that is replaced, which may be null.
    virtual void ProcessPreviousData(const Ref<AModelStrategy>&) {}
    // Called once the whole reply has been read, in the order of the configuration.
    virtual void ProcessData() {}
    virtual void ClearData() {}
    virtual Ref<AModelStrategy> TranslateData() { return {}; } // a second model made from this one, or null

    SlotGame& Game() const { return *_game; }
    DateTime RequestTime; // when the request was sent

private:
    friend class ComponentModel;
    SlotGame* _game = nullptr;
};

} // namespace ZodaDerira2
