#pragma once
// Models of one-shot effects. An effect plays once each time it is set.
//
//     Own<FlyoffModel> Gain;                       // shown by a FlyoffBinderSource
//     Gain->Set({.Text = "+5 XP"});
//     Own<LootVomitModel> Reward;                  // shown by a LootVomitSource; LootVomitData.h has an example
#include "screens/binding/ModelBase.h"
#include "screens/ui/effects/FlyoffData.h"
#include "screens/ui/effects/LootVomitData.h"

namespace Brackwen::Client {

class FlyoffModel final : public ModelBase {
public:
    static void Describe(DescriptionOf<FlyoffModel>& type);

    const FlyoffData& Data() const noexcept { return _data; }
    void Set(FlyoffData data);
    void Clear() { Set({}); }

private:
    FlyoffData _data;
};

class LootVomitModel final : public ModelBase {
public:
    static void Describe(DescriptionOf<LootVomitModel>& type);

    const Ref<LootVomitData>& Data() const noexcept { return _data; } // null if no effect is set
    void Set(const Ref<LootVomitData>& data);                         // does nothing if invalid
    static bool ValidateData(const Ref<LootVomitData>& data);         // whether target and quantity are set
    void Clear();

private:
    Ref<LootVomitData> _data;
};

} // namespace Brackwen::Client
