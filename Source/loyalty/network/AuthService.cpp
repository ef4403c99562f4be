#include "loyalty/network/AuthService.h"

#include "engine/ui/DescribeComponent.h"

namespace Orvenna {

QZ_COMPONENT(AuthInfoResponse, ResponseModel, ShouldCreateNewAccount, SendDeviceInfo, AccessToken)
QZ_COMPONENT(UserDeviceRequest, Object, DeviceAdId, DeviceId)
QZ_COMPONENT(UserDevice, ResponseModel, Password)

} // namespace Orvenna
