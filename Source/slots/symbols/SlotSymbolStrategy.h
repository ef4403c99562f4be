#pragma once
// A position on a reel. It displays one symbol at a time.
//
//     "Symbol0_0": {"Type": "SlotSymbolStrategy", "Tags": {"SlotSymbolObject": "Cell0_0"},
//                   "Strategies": {"ConfigurationData": "Symbols"}}
//
//     symbol.DisplaySymbol(3, reel, row, true);          // by index in SymbolNames
//     symbol.DisplaySymbol("WILD", -1, -1, true);        // by name; reel and row are -1 outside the window
//     symbol.ShowHighlight();
//
//     Symbol0_0:DisplaySymbol("WILD", -1, -1, true)      -- in scripts
//     Symbol0_0.SymbolDictionary["WILD"]:SetActive(false)
//
// SlotSymbolObject contains a "look" for each symbol: a child object with the symbol's name. Missing looks are copied
// from the configuration's template.
#include "engine/ui/Label.h"
#include "slots/symbols/SlotSymbolConfiguration.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolStrategy>& type);

    virtual void Init(AViewStrategy* parent); // must be called first, and only once; `parent` is the reel or null
    AViewStrategy* GetParentStrategy() const { return _parent.Get(); }

    void DisplaySymbol(int32_t symbolIndex, int32_t reelIndex, int32_t rowIndex, bool showOverlays);
    void DisplaySymbol(const std::string& symbolName, int32_t reelIndex, int32_t rowIndex, bool showOverlays);
    // Returns the name of the symbol at this index, as changed by the sub-strategies. Returns "" for invalid indexes.
    std::string GetSymbolName(int32_t symbolIndex) const;
    int32_t IndexOf(std::string_view symbolName) const; // -1 if there is no such symbol
    virtual SceneObject* ShownObject() const;           // the look of the current symbol; null if it has none

    void Clear();
    void DisplaySubSymbols(); // shows the symbol's overlays
    void ShowHighlight();
    void HideHighlight();
    void CleanUp();
    virtual Routine Fade(Words words); // seconds, initial and final alpha; a final alpha of 0 hides the look
    void OnSpinStart();
    void OnSpinStop();

    float RestHeight() const; // the object's y position before any reel moved it
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 position);
    Vec3 WorldPosition() const { return SlotSymbolObject->WorldPosition(); }
    void SetWorldPosition(Vec3 position) { SlotSymbolObject->SetWorldPosition(position); }

    Handle<SlotSymbolConfiguration> ConfigurationData;
    std::vector<Handle<ASlotSymbolSubStrategy>> SubStrategies;
    Handle<SceneObject> SlotSymbolObject;
    Handle<SceneObject> OverlayObject; // the parent of the overlays; null: SlotSymbolObject
    Words SymbolNames;                 // replies contain indexes into this list, and can replace it
    Words AdditionalSymbolNames;
    bool UseSymbolParentLayer = false;
    std::string State, State2; // set by features; the symbol ignores spins and highlights unless State is empty
    std::string CurrentSymbolName;
    int32_t ReelIndex = -1, RowIndex = -1;
    Dictionary<std::string, Handle<SceneObject>> SymbolDictionary;

protected:
    void SetParentAndNames(AViewStrategy* parent);
    void TakeOverObject(); // links SlotSymbolObject to this symbol, and reverts the previous stage's changes
    void InitSubStrategies();
    virtual void SetSymbolVisibility(const std::string& name, bool isVisible);

private:
    void CopyMissingLooks();
    void RegisterLooks(const Words& names);
    void SetReelAndRow(int32_t reelIndex, int32_t rowIndex); // also hides the current symbol
    void Show(const std::string& name, bool showOverlays);
    bool IsIgnored(const ASlotSymbolSubStrategy& other) const {
        return ConfigurationData && ConfigurationData->IsIgnored(other);
    }
    void EachActive(const auto& call) const {
        for (const auto& other : std::vector(SubStrategies)) // a copy: scripts may change the list during the calls
            if (other && !IsIgnored(*other)) call(*other);
    }
    void Each(const auto& call) const {
        for (const auto& other : std::vector(SubStrategies))
            if (other) call(*other);
    }

    Handle<AViewStrategy> _parent;
};

// Links the object of a symbol to its SlotSymbolStrategy. Components below the object use the link to find the symbol.
//
//     const auto* place = Owner().GetAbove<SymbolOfArt>();
//     if (place && place->Symbol) … place->Symbol->ReelIndex
//
// The component stays on the object when the stage ends. If the next stage uses the same art, its symbol reads the
// recorded changes from the component and reverts them.
class SymbolOfArt final : public Component {
public:
    static void Describe(DescriptionOf<SymbolOfArt>& type);
    Handle<SlotSymbolStrategy> Symbol;
    std::optional<float> RestHeight;        // the object's y position before any reel moved it
    std::vector<Handle<SceneObject>> Looks; // looks that the symbol has added; the next stage's symbol destroys them
    std::vector<Handle<SceneObject>> Faded; // the looks whose alpha the symbol has changed
};

// The base class of strategies that display a value on symbols.
class SlotSymbolValueStrategy : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolValueStrategy>& type);
    void Init(SlotSymbolStrategy& symbol) override;

protected:
    std::string SymbolValueModelStrategyName = "SymbolValueModelStrategy";
    Handle<Label> _textOverlay; // the Label of the symbol that was initialized last, or null
};

} // namespace ZodaDerira2::Strategies
