#pragma once

#include "client/core/Game.h"

namespace client {

/// A root object that only holds what it has to hold.
class PlainGame : public Game {
public:
    void openDownload() override { isOpenDownload = true; }
    void closeDownload() override { isOpenDownload = false; }
    void EnterStartup() override {}

protected:
    void OnCreate() override { BecomeInstance(); }
};

}  // namespace client
