#include "client/resources/ResourceLinks.h"

#include "client/resources/UpdateLinks.h"

namespace client {

ResourceLinks& ResourceLinks::Current() {
    static ResourceLinks links;
    return links;
}

UpdateLinks& UpdateLinks::Current() {
    static UpdateLinks links;
    return links;
}

}  // namespace client
