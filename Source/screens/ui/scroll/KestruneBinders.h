#pragma once
// Binders that connect lists and scroll views to models.
//
//     {"type": "KestruneBinder", "DataKey": "Songs"}                        // on the ScrollerController's object
//     {"type": "KestruneCellViewBinder", "DataKey": "SongTemplates"}        // if a model provides the templates
//     {"type": "KestruneJumpToIndexBinder", "DataKey": "Songs.Current"}     // on the Kestrune's object
#include "engine/scene/MethodCall.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/AssetModel.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/scroll/ScrollerController.h"

namespace Brackwen::Client {

class KestruneBinder final : public SmartBinder<ArrayModel> {
public:
    static void Describe(DescriptionOf<KestruneBinder>& type);
    bool ClearOnDisable = false;
    std::vector<MethodCall> OnPopulateComplete;

    void Disabled() override;

protected:
    void Apply() override;
};

// Binds a list of cell templates. Reloads the Kestrune each time one of them has loaded.
class KestruneCellViewBinder final : public SmartBinder<ArrayModel> {
public:
    static void Describe(DescriptionOf<KestruneCellViewBinder>& type);
    std::vector<MethodCall> OnPopulateComplete;

protected:
    void OnDataContextSet() override;
    void Apply() override { Invoke(OnPopulateComplete); }
    void RemoveEventFromDataContext(ModelBase& previousModel) override;

private:
    void AssetUpdated(AnyAssetModel& model);

    Ref<IAssetLoader> _assetLoader;
};

class KestruneJumpToIndexBinder final : public SmartBinder<IntModel> {
public:
    static void Describe(DescriptionOf<KestruneJumpToIndexBinder>& type);
    float ScrollerOffset = 0; // the point of the view, from 0 to 1, to which the element is scrolled

protected:
    void Apply() override;
};

// A request to scroll a list to one of its elements.
struct KestruneData {
    int32_t DataIndex = 0;
    float ScrollOffset = 0, CellOffset = 0;
    bool UserSpace = false; // true: the spacing around a cell counts as part of the cell
    Client::TweenType TweenType = Client::TweenType::immediate;
    float Duration = 0;
    std::string JumpFinishAction; // the action triggered when the element is reached; may be empty

    std::string ToString() const;
};

class KestruneDataModel final : public ModelBase {
public:
    static void Describe(DescriptionOf<KestruneDataModel>& type);
    const std::optional<KestruneData>& Data() const noexcept { return _data; }
    void Set(KestruneData data) {
        _data = std::move(data);
        OnPropertyChanged();
    }
    void Clear() {
        _data.reset();
        OnPropertyChanged();
    }

private:
    std::optional<KestruneData> _data;
};

class KestruneJumptoElementBinder final : public SmartBinder<KestruneDataModel> {
public:
    static void Describe(DescriptionOf<KestruneJumptoElementBinder>& type);
    Handle<Kestrune> _kestrune;

protected:
    void Apply() override;

private:
    Ref<UIActionRegistry> _uiActionRegistry;
};

class VerticalScrollingBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<VerticalScrollingBinder>& type);
    Handle<Engine::ScrollView> ScrollRect;
    bool Inverse = false;

protected:
    void Apply() override;
};

// Scrolls its object into view each time the model becomes true, and resets the model to false.
class ContinuousScrollerTargetBinder final : public SmartBinder<BoolModel> {
public:
    static void Describe(DescriptionOf<ContinuousScrollerTargetBinder>& type);

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
