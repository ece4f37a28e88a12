#pragma once

namespace client {

struct HostTable;

/// Numbers, texts and hints over the picture: the table windowfunction.
extern const HostTable WindowFunction;

}  // namespace client
