#include "client/widgets/Registration.h"

#include "client/widgets/Bindings.h"
#include "client/widgets/UISliderControl.h"
#include "client/widgets/UISliderDouble.h"
#include "client/widgets/UISliderMove.h"
#include "client/widgets/UISliderNormal.h"
#include "client/widgets/UITarvoSlider.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void RegisterWidgets(engine::Types& types) {
    types.Add<UITarvoSlider>("UITarvoSlider");
    types.Add<TarvoSliderTest>("TarvoSliderTest");
    types.Add<UISliderNormal>("UISliderNormal");
    types.Add<UISliderDouble>("UISliderDouble");
    types.Add<UISliderMove>("UISliderMove");
    types.Add<UISliderControl>("UISliderControl");
    types.Add<UISliderPos>("UISliderPos");
    ProvideSliderBindings();
}

}  // namespace client
