/*
 * Compares the renderer with bare driver calls for the same picture, and its culling with a plain
 * list of boxes. Cubes builds the scene, BareCubes copies from it the matrices, colors and mesh it
 * needs, and CompareCubes times both for a given number of materials. The culling group uses the
 * same scene on a null device, with half of the cubes moved out of view.
 */
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <glm/gtc/type_ptr.hpp>

#include "benchmarks/BareDriver.h"
#include "benchmarks/Road.h"
#include "engine/math/Space.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

/// Cubes in a block before a camera, on a screen so small that the pixels hardly count.
struct Cubes {
    Cubes(DeviceKind kind, int amount, int materialCount) : display(loop, {kind, 64, 36, "Benchmark"}) {
        RegisterRenderTypes(Types::All());
        camera = NewNode("Camera")->Add<Camera>();
        camera->clear = Camera::Clear::Color;
        camera->GetNode().SetLocalPosition({0, 0, -30});
        std::vector<std::shared_ptr<Material>> materials;
        for (int i = 0; i < materialCount; ++i) {
            materials.push_back(std::make_shared<Material>(Shader::BuiltIn("Unlit")));
            // Gives each material its own red, i / materialCount: of 100 materials, number 25 gets
            // 0.25.
            materials.back()->SetColor("_Color", {float(i) / float(materialCount), 1, 0, 1});
        }
        mesh = Mesh::Cube();
        for (int i = 0; i < amount; ++i) {
            const Ref<Node> node = NewNode("Cube");
            // Ten by ten cubes to a layer, two units apart, centered on the axis. Cube 123 lies at
            // x = 3 * 2 - 9 = -3, y = 2 * 2 - 9 = -5 and z = 1 * 2 - 9 = -7.
            node->SetLocalPosition({i % 10 * 2 - 9, i / 10 % 10 * 2 - 9, i / 100 * 2 - 9});
            const auto renderer = node->Add<MeshRenderer>();
            renderer->mesh = mesh;
            // Materials are dealt out in turn, so with more than one, neighboring cubes never
            // share one. BareCubes relies on this.
            renderer->SetSharedMaterial(materials[std::size_t(i) % materials.size()]);
            renderers.push_back(renderer);
        }
        // The first step with the new nodes happens here, outside the measured time.
        loop.Step();
    }

    // Has to stand before the display, whose constructor takes the loop.
    Loop loop;
    Display display;
    Ref<Camera> camera;
    std::shared_ptr<Mesh> mesh;
    std::vector<Ref<MeshRenderer>> renderers;
};

/// Draws the same picture with bare driver calls; everything is worked out beforehand.
class BareCubes {
public:
    // Comparing the first two renderers is enough to tell whether colors change, because materials
    // are dealt out in turn; there must be at least two cubes. Matrices and colors are copied
    // here, so later moves of the cubes would not show.
    explicit BareCubes(const Cubes& cubes)
        : mColorChanges(cubes.renderers[0]->SharedMaterial() != cubes.renderers[1]->SharedMaterial()) {
        for (const auto& renderer : cubes.renderers) {
            mMatrices.push_back(renderer->GetNode().WorldMatrix());
            mColors.push_back(renderer->SharedMaterial()->GetVector("_Color"));
        }
        const DriverState before;
        mProgram = LinkProgram(
            "#version 300 es\nuniform mat4 world, camera; layout(location = 0) in vec3 place; layout(location = "
            "3) in vec2 uv;"
            "out vec2 at; void main() { at = uv; gl_Position = camera * world * vec4(place, 1.0); }",
            "#version 300 es\nprecision highp float; uniform vec4 color; uniform sampler2D picture; in vec2 at;"
            "out vec4 result; void main() { result = texture(picture, at) * color; }");
        mWorld = glGetUniformLocation(mProgram, "world");
        mColor = glGetUniformLocation(mProgram, "color");
        // glUniform calls act on the program in use, so it is made current before the camera
        // matrix is set.
        glUseProgram(mProgram);
        // Matrices apply from right to left: first into the camera's space, then onto the screen.
        // It is set once, as the camera stays where it is.
        const glm::mat4 camera = cubes.camera->Projection() * cubes.camera->WorldToCamera();
        glUniformMatrix4fv(glGetUniformLocation(mProgram, "camera"), 1, GL_FALSE, glm::value_ptr(camera));
        glGenVertexArrays(1, &mVertices);
        // While bound, the vertex array records the attribute layout and the index buffer, so Draw
        // needs to bind only this one object.
        glBindVertexArray(mVertices);
        glGenBuffers(3, mBuffers);
        const MeshData& data = cubes.mesh->Data();
        FillBuffer(GL_ARRAY_BUFFER, mBuffers[0], data.positions);
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(0);
        FillBuffer(GL_ARRAY_BUFFER, mBuffers[1], data.uvs);
        // Location 3 matches the uv input in the shader above; each vertex has two floats, closely
        // packed.
        glVertexAttribPointer(3, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(3);
        FillBuffer(GL_ELEMENT_ARRAY_BUFFER, mBuffers[2], data.indices);
        mCount = GLsizei(data.indices.size());
    }

    void Draw() const {
        const DriverState before;
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        glUseProgram(mProgram);
        glBindVertexArray(mVertices);
        // Enough for all cubes when they share one material; otherwise the loop sets the color
        // anew before each cube.
        glUniform4fv(mColor, 1, glm::value_ptr(mColors[0]));
        for (std::size_t i = 0; i < mMatrices.size(); ++i) {
            if (mColorChanges) glUniform4fv(mColor, 1, glm::value_ptr(mColors[i]));
            glUniformMatrix4fv(mWorld, 1, GL_FALSE, glm::value_ptr(mMatrices[i]));
            glDrawElements(GL_TRIANGLES, mCount, GL_UNSIGNED_INT, nullptr);
        }
        // Waits until the driver has carried out the commands. Without it only the time to queue
        // them would be measured, and the other side waits in the same way.
        glFinish();
    }

private:
    bool mColorChanges;
    std::vector<glm::mat4> mMatrices;
    std::vector<glm::vec4> mColors;
    GLuint mProgram = 0, mVertices = 0;
    GLuint mBuffers[3] = {};
    // The driver ignores a uniform set at location -1.
    GLint mWorld = -1, mColor = -1;
    GLsizei mCount = 0;
};

void CompareCubes(const std::string& name, int materialCount) {
    // A new scene for each comparison, which BareCubes reads only while it is being built.
    Cubes cubes(DeviceKind::Headless, 1000, materialCount);
    const BareCubes bare(cubes);
    Compare(
        name, "the bare calls for the same picture",
        [&] {
            cubes.display.Pipeline().RenderFrame();
            glFinish();
        },
        [&] { bare.Draw(); });
}

const Roads drawing("render-cubes", [] {
    CompareCubes("drawing 1,000 cubes of one material", 1);
    CompareCubes("drawing 1,000 cubes of a hundred materials", 100);
});

/// The least that a scene needs whose things may move: each has a place, and a box that follows it.
struct Place {
    glm::mat4 world{1};
    unsigned version = 0;
};
class Boxed {
public:
    // The world box starts equal to the local one, which is right for the identity matrix and
    // version 0 of a new Place.
    explicit Boxed(const Bounds& local) : mPlace(std::make_unique<Place>()), mLocal(local), mWorld(local) {}
    virtual ~Boxed() = default;
    virtual const Bounds& WorldBounds() {
        // exchange stores the current version and returns the one seen before, so the box is
        // worked out again only after a change. With 0 seen and 1 in place, this call transforms
        // it and the next finds 1 on both sides.
        if (std::exchange(mVersion, mPlace->version) != mPlace->version) mWorld = mLocal.Transformed(mPlace->world);
        return mWorld;
    }

private:
    std::unique_ptr<Place> mPlace;
    Bounds mLocal, mWorld;
    unsigned mVersion = 0;
};

const Roads culling("render-culling", [] {
    // Every second one is behind the camera.
    Cubes cubes(DeviceKind::Null, 10'000, 1);
    // Moves the even ones, 5,000 of 10,000, before their boxes are copied below, so both sides
    // cull the same arrangement.
    for (std::size_t i = 0; i < cubes.renderers.size(); i += 2)
        cubes.renderers[i]->GetNode().SetLocalPosition({0, 0, -100});
    cubes.camera->cullingMask = 1;
    std::vector<std::unique_ptr<Boxed>> boxes;
    for (const auto& renderer : cubes.renderers) boxes.push_back(std::make_unique<Boxed>(renderer->WorldBounds()));
    std::size_t seen = 0;
    Compare(
        "culling 10,000 renderers", "a bare list of boxes that may move",
        [&] { seen += cubes.display.Pipeline().Cull(*cubes.camera).size(); },
        [&] {
            // The planes are worked out in every round, as the camera may move too.
            const auto planes = FrustumPlanes(cubes.camera->Projection() * cubes.camera->WorldToCamera());
            std::vector<const Boxed*> visible;
            for (const auto& box : boxes)
                if (MayTouch(planes, box->WorldBounds())) visible.push_back(box.get());
            seen += visible.size();
        });
    // Makes the count observable, so the compiler cannot drop the work that leads to it.
    benchmark::DoNotOptimize(seen);
});

}  // namespace
