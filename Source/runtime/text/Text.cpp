#include "runtime/text/Text.h"

#include "runtime/Exception.h"
#include "runtime/objects/Object.h"
#include "runtime/text/Utf.h"
#include "runtime/types/Type.h"

namespace Qz::Detail {

void AppendCharacter(std::string& out, char32_t character) { AppendUtf8(out, character); }

void AppendObject(std::string& out, const Object* object) {
    if (object) out += object->ToString();
}

void AppendType(std::string& out, const Type* type) {
    if (type) out += type->FullName();
}

void AppendFailure(std::string& out, const std::exception_ptr& failure) {
    if (failure) out += MessageOf(failure);
}

} // namespace Qz::Detail
