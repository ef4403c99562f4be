#include "slots/SlotTypes.h"
#include "slots/screens/DragSlider.h"
#include "slots/screens/LayoutHelpers.h"
#include "slots/screens/ScreenLetterboxer.h"
#include "slots/screens/SliderDialog.h"

namespace ZodaDerira2 {

void RegisterScreenTypes() {
    Types::Register({&TypeOf<ScreenLetterboxer>(), &TypeOf<DragSlider>(), &TypeOf<Dialog>(), &TypeOf<SliderDialog>(),
                     &TypeOf<CardSliderPageIndicator>(), &TypeOf<SimpleDialog>(), &TypeOf<PaytableDialog>(),
                     &TypeOf<DialogContentFitter>(), &TypeOf<SpriteLayoutScaler>(), &TypeOf<CurvedTextCmpt>(),
                     &TypeOf<FitToScreen>(), &TypeOf<SlicedSpriteLayoutSizer>(), &TypeOf<DeepAnchorPosFixer>()});
}

} // namespace ZodaDerira2
