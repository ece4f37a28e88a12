#pragma once

#include <memory>

namespace engine {

class Material;

/// The material of widgets that name none of their own. Its shader knows the keywords _CLIP, _TEXTURE_CLIP and
/// _UIBLEND; shaders of other widget materials may declare them too.
const std::shared_ptr<Material>& DefaultWidgetMaterial();

/// Compiles its shader, so that the first window does not stall.
void WarmUpWidgetMaterial();

}  // namespace engine
