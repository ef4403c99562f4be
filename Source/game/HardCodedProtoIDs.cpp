#include "game/HardCodedProtoIDs.h"

#include "content/IProtoResolver.h"
#include "game/adventures/ProtoAdventure.h"

namespace Brackwen::Sim::Proto::HardCodedProtoIDs {

std::vector<Ref<ProtoAdventure>> AutoStartAdventures(IProtoResolver& content) {
    const auto adventures = content.GetOrDefaultByID<ProtoCollection<ProtoAdventure>>(Adventures::CollectionID);
    std::vector<Ref<ProtoAdventure>> found = adventures ? adventures->Values() : std::vector<Ref<ProtoAdventure>>();
    std::erase_if(found, [](const auto& adventure) { return !adventure->ActivateOnStart; });
    return found;
}

int32_t Resources::FromName(const std::string& name) {
    if (name == "chips") return Chips;
    if (name == "diamonds") return Diamonds;
    return ProtoIDGen::FromPath("resources." + name);
}

} // namespace Brackwen::Sim::Proto::HardCodedProtoIDs
