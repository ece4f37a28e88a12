#include <cstdio>

#include "client/resources/MakeMd5List.h"

/// Writes the digests and lengths of all files below a folder into "md5list.txt".
int main(int count, char** arguments) {
    if (count != 2) {
        std::fputs("md5list FOLDER\n", stderr);
        return 2;
    }
    return client::HttpDownload::MakeMd5List::CreateMd5List(arguments[1]) ? 0 : 1;
}
