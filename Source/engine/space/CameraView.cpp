#include "engine/space/CameraView.h"

#include "engine/frame/World.h"
#include "engine/space/SpaceDrawer.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

namespace Qz::Engine {

QZ_COMPONENT(CameraView, Graphic, camera, scene, pixels, _tintColor)

void CameraView::Draw(Painter& painter) {
    const Color color = Shade(_color);
    if (!camera || pixels.x < 1 || pixels.y < 1 || color.a * painter.alpha <= 0) return;
    const SpaceDrawer::Shot shot{*camera,
                                 scene ? *scene : GetWorld().Root(),
                                 painter.screen,
                                 static_cast<int>(pixels.x),
                                 static_cast<int>(pixels.y),
                                 _tintColor};
    painter.batch->Add(Owner().ToClip, {.area = Owner().Area,
                                        .top = color,
                                        .bottom = color,
                                        .alpha = painter.alpha,
                                        .kind = Quad::Picture,
                                        .source = painter.batch->GetSpaceDrawer().GetPicture(
                                            *this, shot, std::exchange(_isStale, false))});
}

} // namespace Qz::Engine
