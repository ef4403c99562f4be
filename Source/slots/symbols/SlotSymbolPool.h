#pragma once
// A pool of the objects that show symbols (their "looks"), for machines with many symbols. The places on the reels
// borrow the looks that they show, instead of having their own.
//
//     "Pool": {"Type": "SlotSymbolsPoolManagerStrategy", "Tags": {"SlotSymbolsTemplate": "SymbolArt"}},
//     "Symbol0_0": {"Type": "SlotSymbolPooledStrategy", "Strategies": {"SymbolsPoolMngr": "Pool", …}, …}
//     "call Pool Init"                                   // in a sequence, before anything is shown
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolsPoolManagerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolsPoolManagerStrategy>& type);

    void Init();
    bool Has(const std::string& symbolName) const { return _pools.Contains(symbolName); }
    Ref<SceneObject> GetFromPool(const std::string& symbolName); // a new one if all are in use; null if unknown
    void ReturnToPool(const Ref<SceneObject>& look);

private:
    struct Pool {
        Handle<SceneObject> object;
        std::vector<Ref<SceneObject>> ready; // hidden, below the object
    };
    static void AddTo(Pool& pool, const SceneObject& look);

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
