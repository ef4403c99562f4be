#pragma once
// The data provider for the log viewer. It lists the latest log messages, coloured by level. Testers can hide channels.
//
//     {"type": "ArrayTemplateBinder", "DataKey": "PrimaryMessages", "_template": "UI/Debug/LogEntry"}
#include "core/logging/BufferedChannelLogger.h"
#include "screens/binding/Models.h"
#include "screens/binding/models/ColorModel.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"

namespace Brackwen::Client {

class LogCategoryModel final : public NamedModelCollection {
public:
    LogCategoryModel(std::string name, int32_t index) : Name(std::move(name)), Index(index) {}
    static void Describe(DescriptionOf<LogCategoryModel>& type);

    Own<StringModel> Name;
    Own<IntModel> Index;
    Own<BoolModel> IsSelected{true};
};

class LogEntryModel final : public NamedModelCollection {
public:
    LogEntryModel(int32_t index, const Utils::BufferedChannelLogger::Entry& entry);
    static void Describe(DescriptionOf<LogEntryModel>& type);

    Own<IntModel> Index;
    Own<StringModel> Message, Timestamp, Category, Level;
    Own<ColorModel> ForegroundColor, BackgroundColor;
};

class LogViewerDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"LogViewerDialog", UILayerId::GlobalPopupLayer};
    static void Describe(DescriptionOf<LogViewerDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;
    void OnAdd() override;
    void OnRemove() override;

    Own<ArrayModel> PrimaryMessages; // LogEntryModels, oldest first
    Own<ArrayModel> Categories;      // LogCategoryModels
    Own<BoolModel> ShowLogViewer, ShowLogCategoryFilter, ShowNoResultsLabel, SelectAll{true};

private:
    void RefreshData();
    void AddCategory(const std::string& name);
    bool IsSelected(const std::string& category);
    void SetAll(bool isSelected);
    void ShowLogEntry(int32_t index);

    Ref<UIActionRegistry> _registry;
    WeakRef<BrackwenStackPanelManager> _panels;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
