#pragma once
// A pool of the objects that display symbols (their "looks"), for machines with many symbols. Each position on the
// reels borrows the look of its current symbol, instead of having its own copy of every look.
//
//     "Pool": {"Type": "SlotSymbolsPoolManagerStrategy", "Tags": {"SlotSymbolsTemplate": "SymbolArt"}},
//     "Symbol0_0": {"Type": "SlotSymbolPooledStrategy", "Strategies": {"SymbolsPoolMngr": "Pool", …}, …}
//     "call Pool Init"                                   // in a sequence, before any symbol is shown
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolsPoolManagerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolsPoolManagerStrategy>& type);

    void Init();
    bool Has(const std::string& symbolName) const { return _pools.Contains(symbolName); }
    Ref<SceneObject> GetFromPool(const std::string& symbolName); // null if there is no such symbol
    void ReturnToPool(const Ref<SceneObject>& look);

private:
    struct Pool {
        Handle<SceneObject> object;
        std::vector<Ref<SceneObject>> ready; // the unused looks: hidden children of `object`
    };
    static void AddCopy(Pool& pool, const SceneObject& look);

    int32_t StartingSymbolsPerPool = 5;
    Handle<SceneObject> SlotSymbolsTemplate;
    Dictionary<std::string, Pool> _pools;
};

class SlotSymbolPooledStrategy final : public SlotSymbolStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolPooledStrategy>& type);
    void Init(AViewStrategy* parent) override;
    SceneObject* ShownObject() const override { return _shown.Get(); }

protected:
    void SetSymbolVisibility(const std::string& name, bool isVisible) override;

private:
    Handle<SlotSymbolsPoolManagerStrategy> SymbolsPoolMngr;
    Ref<SceneObject> _shown;
};

} // namespace ZodaDerira2::Strategies
