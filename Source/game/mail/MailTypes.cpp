#include "game/mail/MailTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/mail/MailCommands.h"
#include "game/mail/MailEvents.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

namespace Mail {

QZ_RECORD(RequestExternalMessageBoxCreate, UniqueName)
QZ_RECORD(RequestExternalMessageBoxDelete, UniqueName)
QZ_RECORD(RequestDeleteAllMessages, MessageBoxId)

} // namespace Mail

namespace Meta {

QZ_RECORD(RequestExternalDeleteAllMessages, MessageBox, MessageIds)
QZ_RECORD(SystemMailMessageReceivedEvent, MessageBoxID, MessageID)
QZ_RECORD(MailReadEvent, Message)
QZ_RECORD(MailDeletedEvent, MsgID)
QZ_RECORD(MailAttachmentsClaimedEvent, Message)

} // namespace Meta

void RegisterMailTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<Proto::ProtoSystemMailTemplate>(), &TypeOf<Proto::ProtoExternalMailTemplate>(),
                     &TypeOf<Mail::Message>(), &TypeOf<Mail::MessageBox>(),
                     &TypeOf<Mail::WyMessageRepository::MsgSetInfo>(), &TypeOf<Mail::MetaSimMessageContent>(),
                     &TypeOf<Mail::ExternallyDeliveredMessageContentAdaptor>()});
    Types::Register("BrackwenSim",
                    {&TypeOf<Mail::RequestExternalMessageBoxCreate>(), &TypeOf<Mail::RequestExternalMessageBoxDelete>(),
                     &TypeOf<Mail::RequestDeleteMessages>(), &TypeOf<Mail::RequestDeleteAllMessages>(),
                     &TypeOf<RequestExternalDeleteAllMessages>(), &TypeOf<SystemMailMessageReceivedEvent>(),
                     &TypeOf<MailReadEvent>(), &TypeOf<MailDeletedEvent>(), &TypeOf<MailAttachmentsClaimedEvent>()});
    SimCommandHandlers::Register({&TypeOf<MarkMailReadCmd>(), &TypeOf<DeleteMailCmd>(), &TypeOf<ClaimMailCmd>(),
                                  &TypeOf<FetchAndIngestExternalMailCmd>(), &TypeOf<UpdateUnreadMailCountCmd>()});
}

} // namespace Brackwen::Sim
