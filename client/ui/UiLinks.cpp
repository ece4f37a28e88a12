/*
 * Holds the one UiLinks that all callers share, built on first use.
 */
#include "client/ui/UiLinks.h"

namespace client {

UiLinks& UiLinks::Current() {
    static UiLinks links;
    return links;
}

}  // namespace client
