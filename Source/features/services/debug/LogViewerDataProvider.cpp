#include "features/services/debug/LogViewerDataProvider.h"

#include "core/logging/QzLogger.h"
#include "engine/text/RichText.h"
#include "features/ModelParam.h"
#include "runtime/text/Strings.h"

#include <algorithm>

namespace Brackwen::Client {

using Entry = Utils::BufferedChannelLogger::Entry;

QZ_SCREEN_DATA(LogCategoryModel, NamedModelCollection, Name, Index, IsSelected)
QZ_SCREEN_DATA(LogEntryModel, NamedModelCollection, Index, Message, Timestamp, Category, Level, ForegroundColor,
               BackgroundColor)

// Text and background colours, indexed by log level.
static constexpr std::pair<const char*, const char*> cColors[] = {
    {"#ffffff", "#000000"}, {"#ffffff", "#b02030"}, {"#402000", "#ffd34d"}, {"#ffffff", "#503000"},
    {"#ffffff", "#2f62d9"}, {"#d0d0d0", "#4d4d4d"}, {"#a0a0a0", "#333333"}};

// Channels that the filter lists even if nothing has been logged to them. Other channels are added when they are first
// used.
static constexpr const char* cBuiltInCategories[] = {"ActivityChestManager",
                                                     "ActivityChestModel",
                                                     "AdminValues",
                                                     "Adventures",
                                                     "AssetManager",
                                                     "Qz.DeferredClient.EventPlaybackProcessor",
                                                     "QzAuth",
                                                     "BoundedNumberModel",
                                                     "ButtonControl",
                                                     "Character",
                                                     "CharacterSummaryModel",
                                                     "CharacterUX",
                                                     "CharacterXPCelebrationOverlay",
                                                     "Chat",
                                                     "ColorModel",
                                                     "CommandBatch",
                                                     "ConfigDrivenMetaSessionConnector",
                                                     "Contracts",
                                                     "DEBUG_GenerateLootSimCommandHandler",
                                                     "DLLExports",
                                                     "Data Key",
                                                     "DataProvider",
                                                     "DataProviders",
                                                     "Debug",
                                                     "EndDungeonSimCommandHandler",
                                                     "EnityTracker",
                                                     "EntityTracker",
                                                     "EventScheduleFetchRequest;",
                                                     "Exception",
                                                     "Expression",
                                                     "FTUEPresentation",
                                                     "FetchReauestExtension",
                                                     "FrontEndState",
                                                     "GuildMembershipFetchRequest",
                                                     "GuildFetchRequest",
                                                     "IAPManager",
                                                     "IMetaCharactersLootContext",
                                                     "InteractivityBinder",
                                                     "LazyPersistencyStore",
                                                     "LocalizedString",
                                                     "Logging Failure",
                                                     "LoggingFailedPreconditionHandler",
                                                     "LogicalPositionBinder",
                                                     "BrackwenNotificationManager",
                                                     "Loot",
                                                     "LootGenerator",
                                                     "MetaCharacter",
                                                     "MetaSimulation",
                                                     "ModelBase",
                                                     "NotificationManager",
                                                     "NullOfflineServerActionHandler",
                                                     "OfflineMetaServerSession",
                                                     "PanelBase",
                                                     "PrimitiveModel",
                                                     "ProtoActivityType",
                                                     "ProtoBackedSimCommandHandlerCache",
                                                     "ProtoBuilderEditor",
                                                     "ProtoCost",
                                                     "ProtoData",
                                                     "ProtoQuest",
                                                     "ProtoRequirment",
                                                     "ProtoWeightedRollStrategyData",
                                                     "RESTfulMetaServerSession",
                                                     "SaveState",
                                                     "Serialization",
                                                     "Server",
                                                     "SessionData",
                                                     "Sim",
                                                     "SimCommandDispatcher",
                                                     "SimulationHost",
                                                     "Territory",
                                                     "TerritoryState",
                                                     "TierUpMetaCharacterCmd",
                                                     "TimelineLibrary",
                                                     "UI 3D Object",
                                                     "UI Object",
                                                     "UI",
                                                     "UIObject3D",
                                                     "UX",
                                                     "UniqueInventory",
                                                     "Unnamed",
                                                     "VFXPresentation",
                                                     "VariableRateCountdown"};

static DateTime sMessageMinTimestamp; // older messages were cleared, and stay hidden when the viewer is reopened

// The channels that were hidden when an entry was opened. They are stored here, because the viewer is created anew when
// the entry's message box closes.
static std::vector<std::string> sHiddenCategories;

static bool IsHidden(const std::string& category) { return std::ranges::count(sHiddenCategories, category) > 0; }

LogEntryModel::LogEntryModel(int32_t index, const Entry& entry)
    : Index(index), Message(entry.Message), Timestamp(entry.TimestampText()), Category(entry.Category),
      Level(std::string(Utils::LoggerHelper::LongString(entry.Level))),
      ForegroundColor(std::string(cColors[static_cast<size_t>(entry.Level)].first)),
      BackgroundColor(std::string(cColors[static_cast<size_t>(entry.Level)].second)) {}

void LogViewerDataProvider::Describe(DescriptionOf<LogViewerDataProvider>& type) {
    using Self = LogViewerDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, PrimaryMessages, Categories, ShowLogViewer, ShowLogCategoryFilter, ShowNoResultsLabel,
            SelectAll)
    type.Injects(&Self::_registry, &Self::_panels);
}

void LogViewerDataProvider::Initialize(const Ref<IIntent>&) {
    for (const char* name : cBuiltInCategories) AddCategory(name);
    RefreshData();
    sHiddenCategories.clear();
}

void LogViewerDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    using Self = LogViewerDataProvider;
    _actions.On(_registry, "clear_log", this, [](Self& self) {
        sMessageMinTimestamp = Utils::LocalNow();
        self.RefreshData();
    });
    _actions.On(_registry, "show_log_filter", this, [](Self& self) { self.ShowLogCategoryFilter->Set(true); });
    _actions.On(_registry, "close_log_filter", this, &Self::RefreshData);
    _actions.On(_registry, "log_filter_select_all", this, [](Self& self) { self.SetAll(true); });
    _actions.On(_registry, "log_filter_select_none", this, [](Self& self) { self.SetAll(false); });
    for (const auto& [action, isSelected] : {std::pair("log_filter_on", true), {"log_filter_off", false}})
        _actions.On(_registry, action, this, [isSelected](Self& self, const Value& param) {
            const auto index = ModelParam<IntModel>(param);
            if (index && index->Value() >= 0 && index->Value() < self.Categories->Count())
                self.Categories->At<LogCategoryModel>(index->Value())->IsSelected->Set(isSelected);
        });
    _actions.On(_registry, "log_filter_item_pressed", this, [](Self& self, const Value& param) {
        if (const auto index = ModelParam<IntModel>(param)) self.ShowLogEntry(index->Value());
    });
}

void LogViewerDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

void LogViewerDataProvider::AddCategory(const std::string& name) {
    const auto category = New<LogCategoryModel>(name, Categories->Count());
    category->IsSelected->Set(!IsHidden(name));
    Categories->Add(category);
}

// Returns whether the viewer shows the channel. Adds the channel to the filter if it is new.
bool LogViewerDataProvider::IsSelected(const std::string& category) {
    for (const Ref<ModelBase>& each : *Categories)
        if (const auto known = each.Cast<LogCategoryModel>(); known->Name->Value() == category)
            return known->IsSelected->Value();
    AddCategory(category);
    return !IsHidden(category);
}

void LogViewerDataProvider::SetAll(bool isSelected) {
    for (const Ref<ModelBase>& each : *Categories) each.Cast<LogCategoryModel>()->IsSelected->Set(isSelected);
    SelectAll->Set(isSelected);
}

void LogViewerDataProvider::RefreshData() {
    PrimaryMessages->Clear();
    int32_t count = 0;
    if (const auto buffer = QzLogger::BufferedLogger)
        buffer->Foreach([&](const Entry& entry) {
            if (entry.Timestamp >= sMessageMinTimestamp && IsSelected(entry.Category))
                PrimaryMessages->Add(New<LogEntryModel>(count++, entry));
        });
    ShowLogViewer->Set(true);
    ShowLogCategoryFilter->Set(false);
    ShowNoResultsLabel->Set(count == 0);
}

void LogViewerDataProvider::ShowLogEntry(int32_t index) {
    if (index < 0 || index >= PrimaryMessages->Count()) return;
    const auto entry = PrimaryMessages->At<LogEntryModel>(index);
    sHiddenCategories.clear();
    for (const Ref<ModelBase>& each : *Categories)
        if (const auto category = each.Cast<LogCategoryModel>(); !category->IsSelected->Value())
            sHiddenCategories.push_back(category->Name->Value());
    std::vector<std::string> lines; // the tags of messages are displayed literally, as in the list
    for (const std::string_view line : Split(entry->Message->Value(), '\n'))
        lines.push_back(Engine::RichText::Escape(line));
    _panels.Lock()->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer,
        Format("{0}@{1} ({2})", entry->Category->Value(), entry->Timestamp->Value(), entry->Level->Value()),
        Join(lines, "\n"), true);
}

} // namespace Brackwen::Client
