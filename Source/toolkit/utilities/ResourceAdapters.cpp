#include "toolkit/utilities/ResourceAdapters.h"

namespace Qz::Core {

static std::string NameOr(const std::function<std::string()>& getName, const char* otherwise) {
    const std::string name = getName ? getName() : std::string();
    return name.empty() ? otherwise : name;
}

std::string SpendableAdapter::GetName() const { return NameOr(GetNameDelegate, "Unnamed Spendable"); }
std::string CreditableAdapter::GetName() const { return NameOr(GetNameDelegate, "Unnamed Creditable"); }

} // namespace Qz::Core
