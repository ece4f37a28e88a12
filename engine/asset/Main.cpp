#include <cstdio>

#include "engine/asset/Packer.h"

/// Packs a content tree into bundles.
int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("packer CONTENT OUT\n", stderr);
        return 2;
    }
    return engine::Pack(arguments[1], arguments[2]) ? 0 : 1;
}
