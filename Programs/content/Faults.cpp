#include "Faults.h"

#include "content/Names.h"
#include "core/localization/LocalizedString.h"
#include "core/localization/QzLocale.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"

#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

namespace Brackwen {

using Qz::Core::LocalizedString, Qz::Core::QzLocale;
namespace LocalizationUtils = Qz::Core::LocalizationUtils;

namespace {

bool HasAsset(const std::string& name) {
    constexpr const char* cPlaces[] = {"screens/{0}.json", "screens/UI/{0}.json", "pictures/{0}.svg",
                                       "pictures/{0}.png"};
    return std::ranges::any_of(
        cPlaces, [&](const char* place) { return FileExists(Engine::InProject("Data/" + Format(place, name))); });
}

std::string NoAsset(const std::string& name) { return Format("no template or picture is named \"{0}\"", name); }

// Reports the first missing template or image that the line refers to. Under any key, a path such as 'UI/Store/Item' is
// a reference. A single word is a reference only under some keys, such as "icon". Displayed texts, the beginnings of
// longer paths ('store/' + …), expressions ("Level/2") and comments are ignored.
std::string FaultOfContent(std::string_view line) {
    static const std::regex cComment("(^|[^:])//.*");
    static const std::regex cAsset(R"re(["']((?:[A-Za-z]\w*/)+[A-Za-z]\w*)["'](?! *\+)|)re"
                                   R"re((?:_prefab|icon|image|panel|picture|prize)": *["']+(\w+)["'])re");
    const std::string code = std::regex_replace(std::string(line), cComment, "");
    for (std::sregex_iterator found(code.begin(), code.end(), cAsset), end; found != end; ++found) {
        const std::string path = (*found)[1], word = (*found)[2], name = path + word;
        const bool isPlayersText = word.empty() && LocalizedString::Table().Find(LocalizedString::ComputeHash(path));
        if (!isPlayersText && !HasAsset(name)) return NoAsset(name);
    }
    return {};
}

std::string FaultOfScreen(std::string_view line) {
    static const std::regex cAsset(R"re("(?:_picture|template)": "([^"]+)")re");
    for (std::cregex_iterator found(line.data(), line.data() + line.size(), cAsset), end; found != end; ++found)
        if (const std::string name = (*found)[1]; !HasAsset(name)) return NoAsset(name);
    return {};
}

// Returns the placeholders of a text, numbered from 1, or std::nullopt if the text isn't a valid format string.
std::optional<std::set<char>> PlaceholdersIn(std::string_view text) {
    const std::optional<std::string> filled = TryFormatWith(
        InvariantCulture(), text, std::initializer_list<TextArgument>{"\1", "\2", "\3", "\4", "\5", "\6"});
    if (!filled) return {};
    std::set<char> values(filled->begin(), filled->end());
    std::erase_if(values, [](char letter) { return letter < 1 || letter > 6; });
    return values;
}

// Returns the image tags and the slot machines' placeholders, such as "<total>". Line breaks (<br>) aren't included,
// because translators may move them.
std::set<std::string> TagsIn(const std::string& text) {
    static const std::regex cTag("<(?!br>)[^<>]+>");
    return {std::sregex_token_iterator(text.begin(), text.end(), cTag), std::sregex_token_iterator()};
}

std::string FaultOfTranslation(std::string_view line) {
    if (IsBlank(line)) return {};
    if (ReplaceInvalidUtf8(std::string(line)) != line) return "the text isn't UTF-8";
    Qz::Core::TextTable table; // parses the line as the game does
    table.Load(line);
    const auto entries = table.Texts();
    if (entries.Count() != 1 || !Trim(line).ends_with('"')) return R"(the line isn't "id","text")";
    const auto& [id, text] = *entries.begin();
    const std::optional<std::string> source = LocalizedString::Table().Find(id);
    if (!source)
        return Format(
            "the game no longer has the text {0}: remove this line, and translate the new text from loc_en.txt", id);
    if (IsBlank(text)) return Format("the translation is empty: remove this line to show \"{0}\" in English", *source);
    if (PlaceholdersIn(text) != PlaceholdersIn(*source) || TagsIn(text) != TagsIn(*source))
        return Format("\"{0}\" and \"{1}\" have different placeholders", text, *source);
    return {};
}

// Returns whether the file is a translation, such as loc_de.txt. There is no such file for English, because the English
// texts are part of the content, the screens and the code.
bool IsTranslation(const std::string& file) {
    if (!file.starts_with("loc_")) return false;
    QzLocale language = QzLocale::English;
    const std::string prefix = file.substr(4, file.size() - 8);
    return LocalizationUtils::TryConvertPrefixToLocale(prefix, language) && language != QzLocale::English;
}

} // namespace

std::vector<std::string> FindFaults(const std::string& sources) {
    std::vector<std::string> faults;
    const auto checkLines = [&](const std::string& path, std::string (*faultOf)(std::string_view line)) {
        const std::string text = ReadTextFile(path);
        int32_t number = 0;
        for (const std::string_view line : Split(text, '\n')) {
            ++number;
            if (const std::string fault = faultOf(line); !fault.empty())
                faults.push_back(Format("{0}:{1}: {2}", path, number, fault));
        }
    };
    for (std::filesystem::recursive_directory_iterator file(sources), end; file != end; ++file) {
        const std::string path = file->path().string();
        if (path.ends_with(".json"))
            checkLines(path, FaultOfContent);
        else if (path.ends_with(".txt") && file.depth() == 0 && IsTranslation(file->path().filename().string()))
            checkLines(path, FaultOfTranslation);
        else if (path.ends_with(".txt") || path.ends_with(".csv")) // such as a translation exported from a spreadsheet
            faults.push_back(Format("{0}: translations are loc_fr.txt, loc_it.txt, loc_de.txt and loc_es.txt in {1}; "
                                    "change English texts where they are written",
                                    path, sources));
    }
    for (const auto& file : std::filesystem::recursive_directory_iterator(Engine::InProject("Data/screens")))
        if (file.path().extension() == ".json") checkLines(file.path().string(), FaultOfScreen);
    return faults;
}

} // namespace Brackwen
