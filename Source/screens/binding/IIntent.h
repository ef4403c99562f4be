#pragma once
// What a screen or a data provider is asked to show: a plain record, filled by the code that opens it.
//
//     class MailDetailsIntent final : public Object, public IIntent {
//     public:
//         Ref<Message> Mail;
//     };
#include "content/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Client {

class IIntent {
public:
    virtual ~IIntent() = default;
};

} // namespace Brackwen::Client
