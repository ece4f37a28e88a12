#pragma once

#include <utility>

namespace engine {

/// Names something that lives in the graphics driver. It is given back when the owner goes, unless the device went
/// first; on a new device the owner has to make it again.
class DriverObject {
public:
    enum class Kind { Texture, Buffer, VertexArray, Program };

    explicit DriverObject(Kind kind) : mKind(kind) {}
    ~DriverObject() { Release(); }
    DriverObject(DriverObject&& other) noexcept
        : mKind(other.mKind), mName(std::exchange(other.mName, 0)), mDevice(other.mDevice) {}
    DriverObject& operator=(DriverObject&&) = delete;

    bool IsMade() const;
    /// Takes the place of what was there.
    unsigned Make();
    void Release();
    unsigned Name() const { return mName; }

private:
    Kind mKind;
    unsigned mName = 0;
    unsigned mDevice = 0;
};

}  // namespace engine
