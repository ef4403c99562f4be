// Compiles the game's content into the files that the game and its server read.
//
//     content Data/content build/fast/installed
//
// The output consists of the content and its version, the displayed texts and their translations, the in-app purchases,
// and the versions of serialized types. If the sources have errors, the program prints one error per line and writes
// nothing.
#include "Faults.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "core/hashing/FNVHasher.h"
#include "core/localization/LocalizedString.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"
#include "game/store/IAPLists.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Types.h"
#include "screens/BuiltInLocStrings.h"
#include "serialization/registration/RegisterTypes.h"
#include "server/ContentVersions.h"
#include "server/ServerTypes.h"

#include <filesystem>
#include <iostream>
#include <set>

using namespace Brackwen;
using namespace Brackwen::Sim::Proto;
using Utils::LoggingLevel;

namespace {

// Prints warnings immediately and errors at the end, so that the original error isn't buried under follow-up messages.
// An empty source counts as an error, because a crash or a full disk may have truncated it.
class AuthorsLog final : public Object, public Utils::IChannelLogger {
public:
    void Log(std::string_view, LoggingLevel level, std::string_view message) override {
        if (level <= LoggingLevel::Error || message.starts_with("Skipping empty file"))
            errors += Format("{0}\n", message);
        else if (level == LoggingLevel::Warning)
            std::cerr << message << '\n';
    }
    void Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) override {
        Log(channel, level, FormatOrRawWith(InvariantCulture(), format, args));
    }

    std::string errors;
};

void RequireNoErrors(bool hasErrors, const std::string& sources) {
    if (hasErrors) throw InvalidOperationException("The content in " + sources + " has errors: nothing was written.");
}

// Compiles the content with the same type versions as the game, because the game must be able to read it.
Ref<ProtoDataRoot> Compile(const std::string& sources, const std::string& typeVersions, const Ref<AuthorsLog>& log) {
    Server::RegisterServerTypes();
    Serialization::TypeRegistry::RegisterSerializedTypes(&JsonValue::Parse(typeVersions).As<JsonObject>());
    const ProtoTypeRegistry types(Types::In("BrackwenSim"));
    QzLogger::DefaultLogger = log;
    ProtoRawData raw;
    ReadSources(sources, types, raw);
    ProtoDataCompilerConfig config = Server::GetPatchCompilerConfig();
    config.AssetRootDir = Engine::InProject("Data/screens");
    Ref<ProtoDataRoot> root = ProtoDataCompiler(config, types).Compile(raw);
    QzLogger::DefaultLogger = nullptr;
    RequireNoErrors(!root || !log->errors.empty(), sources);
    return root;
}

// Selects the JSON keys whose values are texts: all keys that end with `end`.
struct TextKeys {
    std::string_view end;
    bool haveLists = false; // whether lists under these keys also contain texts
};

// Adds the texts of labels to the text table. The game looks up their translations by the English text
// (core/localization/LocalizedString.h).
void AddLabels(const JsonValue& node, const TextKeys& keys, bool isText = false) {
    const auto* text = isText ? node.TryAs<std::string>() : nullptr;
    if (text && ToUpper(*text) != ToLower(*text)) // texts without letters, such as "+5", need no translation
        LocalizedString::CreateFromRaw(LocalizedString::CleanupForProcessing(*text));
    if (const auto* children = node.TryAs<JsonArray>())
        for (const JsonValue& child : *children) AddLabels(child, keys, isText && keys.haveLists);
    if (const auto* fields = node.TryAs<JsonObject>())
        for (const auto& [key, value] : *fields) AddLabels(value, keys, key.ends_with(keys.end));
}

// Adds the texts that the code passes to `call` (core/localization/Translated.h). A text may span several literals.
void AddTextsAfter(std::string_view call, std::string_view code) {
    static constexpr std::string_view cBlank = " \n";
    for (size_t at = code.find(call); at != code.npos; at = code.find(call, at)) {
        std::string text;
        at = code.find_first_not_of(cBlank, at + call.size());
        while (code[at] == '"') {
            size_t end = code.find('"', at + 1);
            while (code[end - 1] == '\\') end = code.find('"', end + 1);
            text += JsonValue::Parse(code.substr(at, end + 1 - at)).As<std::string>();
            at = code.find_first_not_of(cBlank, end + 1);
        }
        LocalizedString::CreateFromRaw(LocalizedString::CleanupForProcessing(text));
    }
}

std::set<std::string> FilesBelow(const std::string& folder, std::string_view ending) {
    std::set<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Engine::InProject(folder)))
        if (file.path().string().ends_with(ending)) files.insert(file.path().string());
    return files;
}

void AddLabelsBelow(const std::string& folder, const TextKeys& keys) {
    for (const std::string& path : FilesBelow(folder, ".json")) {
        try {
            AddLabels(JsonValue::Parse(ReadTextFile(path)), keys);
        } catch (const FormatException& failure) {
            throw FormatException(path + ": " + failure.Message());
        }
    }
}

// Returns all displayed texts, one per line: those of the screens, the code and the content. The content must already
// be compiled, because compiling it adds its texts to the text table.
std::string CollectTexts() {
    Client::BuiltInLocStrings::SynchronizeStrings();
    AddLabelsBelow("Data/screens", {.end = "_text"});
    AddLabelsBelow("Data/screens", {.end = "_errorMessage"});
    AddLabelsBelow("Data/ProtoData", {.end = ""});                // under any key
    for (const char* key : {"Text", "TextIfNoWin", "TitleValue"}) // slot machines
        AddLabelsBelow("Data/Bundles", {.end = key, .haveLists = true});
    for (const char* ending : {".cpp", ".h"})
        for (const std::string& path : FilesBelow("Source", ending))
            for (const char* call : {"Translated(", "Translatable("}) AddTextsAfter(call, ReadTextFile(path));
    std::string lines;
    for (const auto& [id, text] : LocalizedString::Table().Texts())
        lines += Format("\"{0}\",\"{1}\"\n", id, Replace(text, "\n", "<br>"));
    return lines;
}

void Install(ProtoDataRoot& root, std::string_view typeVersions, const std::string& sources,
             const std::string& installed) {
    const std::string texts = CollectTexts();
    const std::vector<std::string> faults = FindFaults(sources);
    for (const std::string& fault : faults) std::cerr << fault << '\n';
    RequireNoErrors(!faults.empty(), sources);
    const std::vector<uint8_t> compiled = root.SaveToBinary();
    const std::string_view content(reinterpret_cast<const char*>(compiled.data()), compiled.size());
    const auto version = static_cast<uint32_t>(Hashing::HashingExt::FNVHash(content));
    std::filesystem::remove_all(installed + "/Localization"); // may have translations that the sources no longer have
    Engine::WriteFileWhole(installed + "/Localization/loc_en.txt", texts);
    for (const auto& file : std::filesystem::directory_iterator(sources)) // translations, such as loc_de.txt
        if (file.path().extension() == ".txt")
            Engine::WriteFileWhole(installed + "/Localization/" + file.path().filename().string(),
                                   ReadTextFile(file.path().string()));
    Engine::WriteFileWhole(installed + "/iap_lists.json", DescribeIAPLists(root).ToJson());
    Engine::WriteFileWhole(installed + "/protoData_app.bytes.version", Format("{0:x}", version));
    Engine::WriteFileWhole(installed + "/serialization.json", typeVersions);
    Engine::WriteFileWhole(installed + "/protoData_app.bytes", content);
}

} // namespace

int main(int count, char** arguments) {
    const auto log = New<AuthorsLog>();
    try {
        if (count != 3) throw ArgumentException("content SOURCES INSTALLED");
        const std::string typeVersions =
            ReadTextFile(Engine::InProject("Source/serialization/data/serialization.json"));
        Install(*Compile(arguments[1], typeVersions, log), typeVersions, arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception& failure) {
        std::cerr << log->errors << failure.what() << '\n';
        return 1;
    }
}
