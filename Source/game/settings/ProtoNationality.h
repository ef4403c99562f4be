#pragma once
// The nationalities that players can choose from.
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
    // If an element lacks a name or icon, it uses the previous element's.
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::vector<Nationality> Values;
};

} // namespace Brackwen::Sim::Proto
