#pragma once

#include <array>
#include <boost/describe/class.hpp>
#include <optional>
#include <vector>

#include "engine/object/Asset.h"

namespace client {

/// The shapes of a mouth that speaks a recorded line, in slices of equal length.
class LipSyncSequence : public engine::DataRecord {
public:
    struct SampleFrame {
        /// "a", "i", "u", "e" and "o"; 100 is the full shape.
        std::vector<int> Visemes;
        /// The same from 0 to 1; those that are missing are 0.
        std::array<float, 5> Weights() const;
        BOOST_DESCRIBE_CLASS(SampleFrame, (), (Visemes), (), ())
    };
    /// In seconds.
    float length = 0;
    std::vector<SampleFrame> entries;

    /// The shape so many seconds after the line began. A closed mouth after its end; empty when there are no shapes.
    std::optional<SampleFrame> GetFrameAtTime(float time) const;

    BOOST_DESCRIBE_CLASS(LipSyncSequence, (DataRecord), (length, entries), (), ())
};

}  // namespace client
