/*
 * Plain values that say how a draw blends, tests and writes its pixels. RenderState gathers them
 * and holds a StencilState; left at their defaults they give an opaque draw with depth test, depth
 * writing and hidden back faces. Both compare by value, and the enumerations are described to
 * Boost so that they can be found by name.
 */
#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>

namespace engine {

enum class BlendFactor : std::uint8_t {
    Zero,
    One,
    DstColor,
    SrcColor,
    OneMinusDstColor,
    SrcAlpha,
    OneMinusSrcColor,
    DstAlpha,
    OneMinusDstAlpha,
    SrcAlphaSaturate,
    OneMinusSrcAlpha
};
// The list repeats the enumerators by hand. One that is missing here still compiles, but can't be
// found by its name.
BOOST_DESCRIBE_ENUM(BlendFactor, Zero, One, DstColor, SrcColor, OneMinusDstColor, SrcAlpha, OneMinusSrcColor, DstAlpha,
                    OneMinusDstAlpha, SrcAlphaSaturate, OneMinusSrcAlpha)
enum class BlendOperation : std::uint8_t { Add, Subtract, ReverseSubtract, Min, Max };
BOOST_DESCRIBE_ENUM(BlendOperation, Add, Subtract, ReverseSubtract, Min, Max)
enum class CompareFunction : std::uint8_t {
    // Being first, this is what an empty CompareFunction{} holds, while the states below start
    // with LessEqual and Always.
    Disabled,
    Never,
    Less,
    Equal,
    LessEqual,
    Greater,
    NotEqual,
    GreaterEqual,
    Always
};
BOOST_DESCRIBE_ENUM(CompareFunction, Disabled, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always)
enum class StencilOperation : std::uint8_t {
    Keep,
    Zero,
    Replace,
    Increment,
    Decrement,
    Invert,
    IncrementWrap,
    DecrementWrap
};
BOOST_DESCRIBE_ENUM(StencilOperation, Keep, Zero, Replace, Increment, Decrement, Invert, IncrementWrap, DecrementWrap)
enum class Cull : std::uint8_t { Off, Front, Back };
BOOST_DESCRIBE_ENUM(Cull, Off, Front, Back)

struct StencilState {
    bool enabled = false;
    std::uint8_t reference = 0;
    // 255 lets all eight bits through.
    std::uint8_t readMask = 255;
    std::uint8_t writeMask = 255;
    CompareFunction compare = CompareFunction::Always;
    StencilOperation pass = StencilOperation::Keep;
    StencilOperation fail = StencilOperation::Keep;
    StencilOperation depthFail = StencilOperation::Keep;

    // Compares every member, so a new field counts without further work.
    bool operator==(const StencilState&) const = default;
};

/// How pixels are tested and written.
struct RenderState {
    /// One and zero mean no blending.
    BlendFactor source = BlendFactor::One;
    BlendFactor target = BlendFactor::Zero;
    // Alpha has factors of its own but shares the operation with the colour.
    BlendFactor sourceAlpha = BlendFactor::One;
    BlendFactor targetAlpha = BlendFactor::Zero;
    BlendOperation operation = BlendOperation::Add;
    CompareFunction depthTest = CompareFunction::LessEqual;
    bool depthWrite = true;
    /// Red 1, green 2, blue 4, alpha 8.
    std::uint8_t colorMask = 15;
    Cull cull = Cull::Back;
    /// Mirrors turn every triangle over.
    bool invertedWinding = false;
    float depthSlope = 0;
    float depthOffset = 0;
    StencilState stencil;

    bool operator==(const RenderState&) const = default;
};

}  // namespace engine
