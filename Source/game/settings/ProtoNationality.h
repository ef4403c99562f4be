#pragma once
// The countries that a player can say to come from.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

struct Nationality {
    std::string name, icon;

    static void Describe(DescriptionOf<Nationality>& type);
};

class ProtoNationality : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoNationality>& type);
    // What an element doesn't say is the same as in the one before.
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::vector<Nationality> Values;
};

} // namespace Brackwen::Sim::Proto
