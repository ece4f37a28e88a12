/*
 * Measures three effects against hand-written loops or GL calls that do similar work: fitting a
 * shadow to its casters, drawing 1,000 blob shadows and swinging 1,000 spring bones. The engine
 * side is driven through camera events, a rendered frame or a loop step, while the floor works on
 * plain arrays. In the two moving scenes both sides advance the same time or turn, so the input
 * changes from run to run.
 */
#include <benchmark/benchmark.h>

#include <glm/gtc/type_ptr.hpp>

#include "benchmarks/BareDriver.h"
#include "benchmarks/Road.h"
#include "client/core/GameSetting.h"
#include "client/render/BatchedShadowRender.h"
#include "client/render/Registration.h"
#include "client/render/ShadowBox.h"
#include "client/render/SpringBones.h"
#include "engine/math/Space.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Volume.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetTypes.h"

using namespace engine;

namespace {

const Roads shadowBox("render-shadow-box", [] {
    Loop loop;
    Display display(loop, {DeviceKind::Null, 64, 36, "Benchmark"});
    RegisterRenderTypes(Types::All());
    RegisterWidgetTypes(Types::All());
    client::RegisterRender(Types::All());
    const auto camera = NewNode("Camera")->Add<Camera>();
    camera->GetNode().Add<CameraPipelineData>();
    const auto box = NewNode("Box")->Add<client::ShadowBox>();
    std::vector<Bounds> boxes;
    for (int i = 0; i < 500; ++i) {
        const auto renderer = NewNode("Part")->Add<MeshRenderer>();
        // A grid of 25 by 20: whole-number division puts part 499 at x 24 and z 19.
        renderer->GetNode().SetLocalPosition({i % 25, 0, i / 25});
        renderer->mesh = Mesh::Cube();
        box->AddCaster(*renderer);
        // Taken after position and mesh are set, as this copy does not follow later changes.
        boxes.push_back(renderer->WorldBounds());
    }
    float sum = 0;
    Compare(
        "fitting the shadow to 500 renderers", "blending the volumes, and a plain loop over 500 transformed centres",
        [&] {
            // Raises the two camera events by hand, so that the fitting is timed without rendering
            // a frame.
            display.Pipeline().onBeginCamera(*camera);
            display.Pipeline().onEndCamera(*camera);
        },
        [&] {
            VolumeStack::Current().Update(camera->GetNode().Position(), 1);
            // The product with sum comes to 0, but under strict floating-point rules the compiler
            // may not assume so, and has to build the matrix in each run.
            const glm::mat4 toLight = glm::inverse(PoseMatrix({0, 1, 0}, FromEuler({50, sum * 0, 0})));
            Bounds all;
            for (const Bounds& part : boxes) {
                const glm::vec3 place = TransformPoint(toLight, part.Center());
                // Half the diagonal is the radius of a sphere around the box, which holds however
                // the light is turned. A box of 1 by 1 by 1 gives about 0.87.
                const float radius = glm::length(part.Size()) / 2;
                all.Add(place - radius);
                all.Add(place + radius);
            }
            sum += all.max.x;
        });
    benchmark::DoNotOptimize(sum);
});

/// Squares that follow a texture of matrices, as the engine draws them.
class BareShadows {
public:
    explicit BareShadows(const MeshData& data, const glm::mat4& camera) : mCount(GLsizei(data.indices.size())) {
        const DriverState before;
        mProgram = LinkProgram(
            "#version 300 es\nprecision highp float; uniform mat4 camera; uniform highp sampler2D bones;"
            "layout(location = 0) in vec3 place; layout(location = 1) in float bone; layout(location = 2) in vec2 uv;"
            "out vec2 at; vec4 Row(int row) { return texelFetch(bones, ivec2(int(bone) % 256 * 3 + row, int(bone) / "
            "256), 0); } void main() { vec4 local = vec4(place, 1.0); at = uv; gl_Position = camera * vec4(dot(Row(0), "
            "local), dot(Row(1), local), dot(Row(2), local), 1.0); }",
            "#version 300 es\nprecision highp float; uniform sampler2D picture; in vec2 at; out vec4 result;"
            "void main() { result = texture(picture, at); }");
        glUseProgram(mProgram);
        glUniformMatrix4fv(glGetUniformLocation(mProgram, "camera"), 1, GL_FALSE, glm::value_ptr(camera));
        // Any one that the engine has bound there.
        glUniform1i(glGetUniformLocation(mProgram, "picture"), 1);
        glGenTextures(1, &mBones);
        // Four lines of 256 give room for 1,024 matrices, of which Draw fills 1,000.
        Bind([] { glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, 256 * 3, 4); });
        glGenVertexArrays(1, &mVertices);
        // From here on the vertex array records the attributes and the index buffer, so Draw gets
        // them back by binding it alone. The index buffer has to be filled while it is bound.
        glBindVertexArray(mVertices);
        GLuint buffers[4];
        glGenBuffers(4, buffers);
        FillBuffer(GL_ARRAY_BUFFER, buffers[0], data.positions);
        // Takes the buffer bound to GL_ARRAY_BUFFER at this moment, so a buffer has to be
        // described before the next one is filled.
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(0);
        std::vector<float> numbers;
        // Four vertices in a row make a square and share its number: vertices 4 to 7 get 1. This
        // relies on the mesh listing its squares one after another, in the order of the matrices.
        for (std::size_t i = 0; i < data.positions.size(); ++i) numbers.push_back(float(i / 4));
        FillBuffer(GL_ARRAY_BUFFER, buffers[1], numbers);
        glVertexAttribPointer(1, 1, GL_FLOAT, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(1);
        FillBuffer(GL_ARRAY_BUFFER, buffers[2], data.uvs);
        glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(2);
        FillBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[3], data.indices);
    }

    /// Three rows of a matrix for each square.
    void Draw(const std::vector<glm::vec4>& rows) const {
        const DriverState before;
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        Bind([&] {
            // The first three lines take 768 matrices and the last takes the remaining 232. A full
            // fourth line would read past the 3,000 entries that rows has.
            for (int row = 0; row < 4; ++row)
                glTexSubImage2D(GL_TEXTURE_2D, 0, 0, row, std::min(1000 - row * 256, 256) * 3, 1, GL_RGBA, GL_FLOAT,
                                &rows[std::size_t(row) * 256 * 3]);
            glUseProgram(mProgram);
            glBindVertexArray(mVertices);
            glDrawElements(GL_TRIANGLES, mCount, GL_UNSIGNED_INT, nullptr);
        });
        // Waits until the driver is done, so the drawing itself is timed and not just the handing
        // over of commands.
        glFinish();
    }

private:
    /// The engine remembers what it has bound.
    template <class Work>
    void Bind(const Work& work) const {
        // Notes the active unit and the texture on unit 0, and puts them back in reverse: the
        // texture while unit 0 is still active, then the unit. Otherwise the engine's own record
        // would no longer match the driver.
        GLint unit = 0, bound = 0;
        glGetIntegerv(GL_ACTIVE_TEXTURE, &unit);
        glActiveTexture(GL_TEXTURE0);
        glGetIntegerv(GL_TEXTURE_BINDING_2D, &bound);
        glBindTexture(GL_TEXTURE_2D, mBones);
        work();
        glBindTexture(GL_TEXTURE_2D, GLuint(bound));
        glActiveTexture(GLenum(unit));
    }

    GLsizei mCount;
    GLuint mProgram = 0, mBones = 0, mVertices = 0;
};

const Roads blobShadows("render-blob-shadows", [] {
    Loop loop;
    // Not the Null kind here, since BareShadows makes GL calls of its own.
    Display display(loop, {DeviceKind::Headless, 64, 36, "Benchmark"});
    RegisterRenderTypes(Types::All());
    const auto camera = NewNode("Camera")->Add<Camera>();
    camera->clear = Camera::Clear::Color;
    camera->GetNode().SetLocalPosition({0, 20, 0});
    camera->GetNode().SetLocalEuler({90, 0, 0});
    const auto renderer = NewNode("Shadows")->Add<SkinnedMeshRenderer>();
    renderer->SetSharedMaterial(std::make_shared<Material>(Shader::Parse(R"(
@texture _MainTex white
@pass Forward
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = RigidPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() { outColor = texture(_MainTex, uv); }
)",
                                                                         "Shadow")));
    const auto shadows = renderer->GetNode().Add<client::BatchedShadowRender>();
    std::vector<Ref<Node>> nodes;
    for (int i = 0; i < 1000; ++i) {
        nodes.push_back(NewNode("Foot"));
        shadows->Add(nodes.back(), 0.1f, 0.1f);
    }
    // The next line reads the renderer's mesh, which is not set here, so the shadow component has
    // to have filled it by then.
    loop.Step();
    const BareShadows bare(renderer->mesh->Data(), camera->Projection() * camera->WorldToCamera());
    std::vector<glm::vec4> rows(3000);
    float time = 0;
    // Forty to a line and 0.4 apart, with i / 40 cut to a whole number first. At time 0, blob 85
    // lies at x = 5 * 0.4 - 8 = -6 and z = 2 * 0.4 - 5 = -4.2.
    const auto place = [&](int i) { return glm::vec3(i % 40 * 0.4f - 8 + time, 0, i / 40 * 0.4f - 5); };
    Compare(
        "a frame of 1,000 moving blob shadows", "writing 1,000 bone matrices and one bare draw",
        [&] {
            time = std::fmod(time + 0.01f, 1.0f);
            for (int i = 0; i < 1000; ++i) nodes[std::size_t(i)]->SetLocalPosition(place(i));
            display.Pipeline().RenderFrame();
            // The same wait as in Draw, so that both sides include the drawing.
            glFinish();
        },
        [&] {
            time = std::fmod(time + 0.01f, 1.0f);
            for (int i = 0; i < 1000; ++i) {
                // The index of a glm matrix picks a column, so after transposing, lying[row] is a
                // row of the pose with the shift in its w, as the dot products in the shader
                // expect.
                const glm::mat4 lying = glm::transpose(PoseMatrix(place(i), glm::quat(1, 0, 0, 0)));
                for (int row = 0; row < 3; ++row) rows[std::size_t(i * 3 + row)] = lying[row];
            }
            bare.Draw(rows);
        });
});

/// A ribbon bone with the fields that the simulation needs.
struct PlainBone {
    // Both are relative to the parent bone; rotation is the one shown in the last step, and feeds
    // into the next.
    glm::quat rest{1, 0, 0, 0}, rotation{1, 0, 0, 0};
    // Where the end of the bone is in the world, now and one step earlier. Their difference serves
    // as its speed.
    glm::vec3 tip{0}, before{0};
};

const Roads springBones("render-spring-bones", [] {
    constexpr int Ribbons = 250, Bones = 4;
    Loop loop;
    const Ref<Node> model = NewNode("Model");
    const auto manager = model->Add<client::Ribbon::SpringManagerExtend>();
    manager->_StiffnessCurve = Curve::Linear(0, 0.01f, 1, 0.01f);
    manager->_DragCurve = Curve::Linear(0, 0.2f, 1, 0.2f);
    std::vector<std::array<PlainBone, Bones>> plain(Ribbons);
    for (auto& ribbon : plain) {
        auto& data = manager->_ListRibbonBoneData.emplace_back();
        Ref<Node> node = NewNode("Bone", model);
        const Ref<Node> first = node;
        for (int i = 0; i < Bones; ++i) {
            // Makes four nodes below first, each 1 further along -x, so the tips start at -1, -2,
            // -3 and -4. They are at rest, since before equals tip.
            node = NewNode("Bone", node);
            node->SetLocalPosition({-1, 0, 0});
            ribbon[std::size_t(i)].tip = ribbon[std::size_t(i)].before = node->Position();
        }
        // Follows the loop, so that the chain below first is complete.
        data.AddSpringBones(first);
    }
    loop.Step(0.02f);
    float turn = 0;
    Compare(
        "a step of 1,000 spring bones", "the same arithmetic on plain arrays",
        [&] {
            turn += 2;
            model->SetLocalRotation(FromAxis(turn, {0, 1, 0}));
            loop.Step(0.02f);
        },
        [&] {
            turn += 2;
            const glm::quat whole = FromAxis(turn, {0, 1, 0});
            for (auto& ribbon : plain) {
                // Parent, world and offset carry the result of one bone to the next, so the bones
                // of a ribbon have to be worked from the root outward.
                glm::quat parent = whole;
                glm::mat4 world = PoseMatrix(glm::vec3(0), whole);
                glm::vec3 offset(0);
                for (PlainBone& bone : ribbon) {
                    const glm::quat animated = parent * bone.rotation, rest = parent * bone.rest;
                    const glm::vec3 place = TransformPoint(world, offset);
                    const glm::vec3 aim = rest * glm::vec3(-1, 0, 0);
                    // Drag takes 0.4 of the movement that the next line adds: a tip that moved by
                    // 0.1 carries on by 0.06, and is drawn by 0.02 in its rest direction.
                    const glm::vec3 force = aim * 0.02f + (bone.before - bone.tip) * 0.4f;
                    const glm::vec3 next = bone.tip + (bone.tip - bone.before) + force;
                    // Pulls the tip back to a distance of 1 from its joint, so the bone keeps its
                    // length. The exchange stores the new tip and passes the old one to before.
                    bone.before = std::exchange(bone.tip, place + Normalized(next - place));
                    const glm::quat swung = FromTo(aim, bone.tip - place) * rest;
                    // A quaternion and its negative are the same rotation. Blending two of
                    // opposite sign would partly cancel them and turn the long way round, so swung
                    // is flipped when the dot product is below 0.
                    const float side = glm::dot(animated, swung) < 0 ? -1.0f : 1.0f;
                    const glm::quat shown = glm::normalize(animated * 0.3f + swung * (0.7f * side));
                    // Takes the parent's rotation off again; the conjugate serves as the inverse
                    // because parent has unit length.
                    bone.rotation = glm::conjugate(parent) * shown;
                    world = world * PoseMatrix(offset, bone.rotation);
                    offset = {-1, 0, 0};
                    parent = shown;
                }
            }
            benchmark::DoNotOptimize(plain);
        });
});

}  // namespace
