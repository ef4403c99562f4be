#pragma once
// Records that are sent and received as JSON. The keys are exactly the names of the described fields. Missing keys
// leave the default values of a new record, and unknown keys are ignored.
//
//     class UserDevice : public ResponseModel {
//     public:
//         static void Describe(DescriptionOf<UserDevice>& type);     // QZ_COMPONENT(UserDevice, ResponseModel, Password)
//         std::string Password;
//     };
//     Ref<UserDevice> device = ReadRecord<UserDevice>(text);         // null if the text is no such record
//     std::string body = WriteRecord(*device);
#include "loyalty/Names.h"
#include "runtime/json/JsonValue.h"

namespace Orvenna {

// Any answer of the service may hold a message for the player.
class ResponseModel : public Object {
public:
    static void Describe(DescriptionOf<ResponseModel>& type);
    std::string Message, DisplayTitle, DisplayMessage;
};

Ref<Object> ReadRecord(const Type& type, std::string_view json);
template<class T> Ref<T> ReadRecord(std::string_view json) { return ReadRecord(TypeOf<T>(), json).template As<T>(); }

std::string WriteRecord(const Object& record);

} // namespace Orvenna
