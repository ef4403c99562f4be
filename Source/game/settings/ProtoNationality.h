#pragma once
// The countries that players can choose as their own.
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
    // A value that an element leaves out is taken from the element before it.
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::vector<Nationality> Values;
};

} // namespace Brackwen::Sim::Proto
