#pragma once

#include <string>
#include <string_view>

namespace client {

/// A flight as an author has tuned it. A mark in its name says which kind it is, and which values count.
struct TrackRecord {
    static constexpr std::string_view Line = "Line_", Rotate = "Rotate_", Bezier = "Bezier_";
    /// Below the data folder of the application.
    static constexpr const char* Folder = "/TarvoEngine/ThirdParty/TrackSys/TrackData/";

    float speed = 0;
    // In a spiral.
    float flyDis = 0, radius = 0, speedRotate = 0;
    // A fan along a route.
    std::string bezierTrackName;
    float angleRange = 0;
    int num = 0;

    /// Whether the record of that name is of that kind.
    static bool Is(std::string_view name, std::string_view kind) { return name.find(kind) != std::string_view::npos; }
    /// Missing fields stay 0. Throws without the file.
    static TrackRecord Read(const std::string& name);
    /// Into another folder when one is named; flights are only found in the usual one. False, after an error line, when
    /// the file cannot be written.
    bool Write(const std::string& name, const std::string& folder = Folder) const;
};

}  // namespace client
