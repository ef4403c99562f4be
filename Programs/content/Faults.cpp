#include "Faults.h"

#include "core/localization/LocalizedString.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"

#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

namespace Brackwen {

using Qz::Core::LocalizedString;

namespace {

bool HasAsset(const std::string& name) {
    constexpr const char* cPlaces[] = {"screens/{0}.json", "screens/UI/{0}.json", "pictures/{0}.svg",
                                       "pictures/{0}.png"};
    return std::ranges::any_of(
        cPlaces, [&](const char* place) { return FileExists(Engine::InProject("Data/" + Format(place, name))); });
}

// Whatever the key: texts in the form of a path, such as 'UI/Store/Item', name templates and pictures alone.
std::string FaultOfContent(const std::string& line) {
    static const std::regex cAsset(R"re(["']((?:[A-Za-z]\w*/)+\w+)["']|_prefab": *["']+(\w+)["'])re");
    for (std::sregex_iterator found(line.begin(), line.end(), cAsset), end; found != end; ++found)
        if (const std::string name = (*found)[1].str() + (*found)[2].str(); !HasAsset(name))
            return Format("no template or picture is named \"{0}\"", name);
    return {};
}

// Which values go into a text. None: it is no pattern for any.
std::optional<std::set<char>> ValuesIn(std::string_view text) {
    const std::optional<std::string> filled = TryFormatWith(
        InvariantCulture(), text, std::initializer_list<TextArgument>{"\1", "\2", "\3", "\4", "\5", "\6"});
    if (!filled) return {};
    std::set<char> values(filled->begin(), filled->end());
    std::erase_if(values, [](char letter) { return letter < 1 || letter > 6; });
    return values;
}

std::string FaultOfTranslation(const std::string& line) {
    if (IsBlank(line)) return {};
    Qz::Core::TextTable table; // which reads it as the game does
    table.Load(line);
    const auto entries = table.Texts();
    if (entries.Count() != 1 || !Trim(line).ends_with('"')) return R"(the line isn't "id","text")";
    const auto& [id, text] = *entries.begin();
    const std::optional<std::string> source = LocalizedString::Table().Find(id);
    if (!source) return Format("the game has no text {0} any more", id);
    if (ValuesIn(text) != ValuesIn(*source))
        return Format("\"{0}\" has other placeholders than \"{1}\"", text, *source);
    return {};
}

} // namespace

std::vector<std::string> FindFaults(const std::string& sources) {
    std::vector<std::string> faults;
    for (const auto& file : std::filesystem::recursive_directory_iterator(sources)) {
        const auto ending = file.path().extension();
        const auto faultOf = ending == ".json" ? &FaultOfContent : ending == ".txt" ? &FaultOfTranslation : nullptr;
        if (!faultOf) continue;
        const std::string text = ReadTextFile(file.path().string());
        int32_t number = 0;
        for (const std::string_view line : Split(text, '\n')) {
            ++number;
            if (const std::string fault = faultOf(std::string(line)); !fault.empty())
                faults.push_back(Format("{0}:{1}: {2}", file.path().string(), number, fault));
        }
    }
    return faults;
}

} // namespace Brackwen
