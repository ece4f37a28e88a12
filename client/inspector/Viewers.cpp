/*
 * Closes the inspector's three viewer windows by disabling their components; Close doesn't ask
 * AreThere itself.
 */
#include "client/inspector/Viewers.h"

#include "client/inspector/ColorViewer.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/TextureViewer.h"

namespace client {

void Viewers::Close() const {
    materials->SetEnabled(false);
    colors->SetEnabled(false);
    textures->SetEnabled(false);
}

}  // namespace client
