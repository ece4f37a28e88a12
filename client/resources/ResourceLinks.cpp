#include "client/resources/ResourceLinks.h"

namespace client {

ResourceLinks& ResourceLinks::Current() {
    static ResourceLinks links;
    return links;
}

}  // namespace client
