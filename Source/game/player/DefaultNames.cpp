#include "game/player/DefaultNames.h"

#include "core/localization/Translated.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/ProtoPlayer.h"

#include <cctype>

namespace Brackwen::Sim {

std::string TranslateDefaultNames(const std::string& text, const Ref<IProtoResolver>& content) {
    const auto player = content ? content->GetOrDefaultByID<Proto::ProtoPlayer>(HardCodedProtoIDs::Player) : nullptr;
    if (!player || !player->DefaultName.ends_with("{0}")) return text;
    const std::string word = player->DefaultName.substr(0, player->DefaultName.size() - 3);
    if (word.empty()) return text;

    std::string result;
    size_t done = 0;
    for (size_t at = text.find(word); at != text.npos; at = text.find(word, done)) {
        const bool isWord = at == 0 || !std::isalnum(static_cast<unsigned char>(text[at - 1]));
        const size_t id = at + word.size();
        const size_t end = std::min(text.find_first_not_of("0123456789", id), text.size());
        result.append(text, done, at - done);
        result +=
            isWord && end > id ? Translated(player->DefaultName, text.substr(id, end - id)) : text.substr(at, end - at);
        done = end;
    }
    return result.append(text, done);
}

} // namespace Brackwen::Sim
