#pragma once

#include <utility>

namespace engine {

/// Owns an object of the graphics driver by its name. It is deleted with its owner, unless the device went first; on a
/// new device the owner has to make it again.
class DriverObject {
public:
    enum class Kind { Texture, Buffer, VertexArray, Program };

    explicit DriverObject(Kind kind) : mKind(kind) {}
    ~DriverObject() { Release(); }
    DriverObject(DriverObject&& other) noexcept
        : mKind(other.mKind), mName(std::exchange(other.mName, 0)), mDevice(other.mDevice) {}
    DriverObject& operator=(DriverObject&&) = delete;

    bool IsMade() const;
    /// Creates the object, in place of an earlier one, and returns its name.
    unsigned Make();
    void Release();
    unsigned Name() const { return mName; }

private:
    Kind mKind;
    unsigned mName = 0;
    unsigned mDevice = 0;
};

}  // namespace engine
