/*
 * Adds playing and saving of line tracks to ToolBase, without fields of its own.
 */
#pragma once

#include "client/world/TrackTools.h"

namespace client {

/// Tunes straight flights.
class LineTool : public ToolBase {
public:
    void Run() override;
    void Save() override;

private:
    BOOST_DESCRIBE_CLASS(LineTool, (ToolBase), (), (), ())
};

}  // namespace client
