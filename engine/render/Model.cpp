/*
 * Turns a glTF file in memory, text or binary, into a Model in two steps. Prepare runs
 * ModelReader::Read at once, which parses the file and converts shapes and clips, and returns a
 * function that runs Build for textures, materials, meshes and the node tree. Both work on one
 * shared reader, and Build moves the shapes and clips out of it, so the function is good for one
 * call. Damage is reported by exceptions, which Prepare catches and logs.
 */
#include "engine/render/Model.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <functional>
#include <glm/gtc/type_ptr.hpp>
#include <stdexcept>

#include "engine/animate/AnimationClip.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

// The files are right-handed: x changes its sign, and with it every turn and the order of the corners.

glm::vec3 ToOurs(glm::vec3 vector) {
    return {-vector.x, vector.y, vector.z};
}
// A mirror in x turns the axis (x, y, z) into (-x, y, z) and reverses the angle, which negates all
// three; together only y and z change. A quarter turn about y becomes one the other way, while a
// turn about x stays.
glm::quat ToOurs(glm::quat rotation) {
    return glm::quat(rotation.w, rotation.x, -rotation.y, -rotation.z);
}
// The mirror is its own inverse: the right one leads from our space to that of the file, the left
// one leads back. A shift by (5, 0, 0) becomes one by (-5, 0, 0), and a plain scale stays as it
// is.
glm::mat4 ToOurs(const glm::mat4& matrix) {
    const glm::mat4 mirror(glm::vec4(-1, 0, 0, 0), glm::vec4(0, 1, 0, 0), glm::vec4(0, 0, 1, 0), glm::vec4(0, 0, 0, 1));
    return mirror * matrix * mirror;
}

/// Nodes and JSON are read recursively: a damaged file must not overflow the stack.
constexpr std::size_t DeepestLevel = 500;
/// Of the vertices of a mesh, and of the corners of its triangles: a small file can name a few again and again.
constexpr std::size_t MostCorners = 5'000'000;

// Counts open brackets without recursion, so it can run ahead of the parser that does recurse.
// Brackets inside strings do not count.
void CheckLevels(std::string_view json) {
    std::size_t level = 0;
    bool isText = false;
    for (std::size_t i = 0; i < json.size(); ++i) {
        const char c = json[i];
        if (c == '"') isText = !isText;
        // Skips the character after a backslash, so that an escaped quote does not end the string.
        if (isText && c == '\\') ++i;
        if (isText) continue;
        if (c == '{' || c == '[') ++level;
        // A stray closing bracket must not take the unsigned level below 0, where it would wrap
        // and look far too deep.
        if ((c == '}' || c == ']') && level > 0) --level;
        if (level > DeepestLevel) throw std::runtime_error("its parts stand too deep in each other");
    }
}

/// The JSON of a binary file follows its head of 12 bytes, behind its own length and kind.
std::string_view JsonOf(std::string_view bytes) {
    // 12 bytes of head, 4 of length and 4 of kind make 20. Anything shorter, or without the mark,
    // is treated as text.
    if (!bytes.starts_with("glTF") || bytes.size() < 20) return bytes;
    std::uint32_t length = 0;
    std::memcpy(&length, &bytes[12], sizeof length);
    // A length beyond the end is cut to what is there.
    return bytes.substr(20, length);
}

class ModelReader {
public:
    explicit ModelReader(std::string name) : mName(std::move(name)) {}

    /// On any thread: the file, its pictures, shapes and clips.
    void Read(std::string_view bytes) {
        // Must come first, as the loops below read mFile. They keep the order of the file, and
        // Build relies on each shape having the index of its mesh.
        Parse(bytes);
        for (const tinygltf::Mesh& mesh : mFile.meshes) mShapes.push_back(ReadShape(mesh));
        for (const tinygltf::Animation& animation : mFile.animations) mClips.push_back(ReadClip(animation));
    }

    /// On the main thread: everything that only it may make.
    std::shared_ptr<Model> Build() {
        auto model = std::make_shared<Model>();
        // Textures come before materials, which look them up by index; one without a picture still
        // takes its place, as null.
        for (const tinygltf::Texture& texture : mFile.textures) mTextures.push_back(ReadTexture(texture));
        for (const tinygltf::Material& material : mFile.materials) mMaterials.push_back(ReadMaterial(material));
        for (std::size_t i = 0; i < mShapes.size(); ++i) {
            model->meshes.push_back(std::make_shared<Mesh>(std::move(mShapes[i])));
            model->meshes.back()->SetAssetName(mFile.meshes[i].name);
        }

        // Sized before any node is read: a null entry means that the scene has not reached that
        // node.
        mNodes.resize(mFile.nodes.size());
        mPaths.resize(mFile.nodes.size());
        // Takes what follows the last slash: "models/car.glb" gives "car.glb". Without a slash,
        // rfind returns the largest number, adding 1 wraps it to 0, and the whole name stays.
        auto root = std::make_unique<Node>(mName.substr(mName.rfind('/') + 1));
        // The library gives -1 when the file names no default scene; the first is taken then. A
        // file without scenes yields just the root.
        if (!mFile.scenes.empty())
            for (const int child : mFile.scenes[Checked(std::max(mFile.defaultScene, 0), mFile.scenes)].nodes)
                root->AddPart(ReadNode(child, "", 1));
        // Waits until the whole tree stands, because the bones of a skin may be nodes read later
        // than the one that carries the mesh.
        for (std::size_t i = 0; i < mFile.nodes.size(); ++i)
            if (mNodes[i] && mFile.nodes[i].mesh >= 0) AddRenderer(*mNodes[i], mFile.nodes[i], model->meshes);

        for (Clip& clip : mClips) {
            // Track i belongs to nodes[i]. The path can be filled in only now, since ReadNode
            // makes the paths.
            for (std::size_t i = 0; i < clip.nodes.size(); ++i)
                clip.data.tracks[i].node = mPaths[Checked(clip.nodes[i], mPaths)];
            // Nodes of other scenes have no path here, and an empty one would name the root.
            std::erase_if(clip.data.tracks, [](const ClipData::Track& track) { return track.node.empty(); });
            model->clips.push_back(std::make_shared<AnimationClip>(std::move(clip.data)));
            model->clips.back()->SetAssetName(model->clips.back()->name);
        }
        if (!model->clips.empty()) root->Add<ClipPlayer>()->clips = model->clips;
        model->AddRoot(std::move(root));
        return model;
    }

private:
    // The depth is checked before the library sees the text, because its parser would already have
    // recursed. The library then fills mFile and calls LoadPicture for the pictures on the way.
    void Parse(std::string_view bytes) {
        CheckLevels(JsonOf(bytes));
        tinygltf::TinyGLTF loader;
        loader.SetImageLoader(&ModelReader::LoadPicture, this);
        // A model brings everything itself; it must not make us read other files.
        loader.SetFsCallbacks(
            {[](const std::string&, void*) { return false; }, [](const std::string& path, void*) { return path; },
             [](std::vector<unsigned char>*, std::string*, const std::string&, void*) { return false; },
             [](std::string*, const std::string&, const std::vector<unsigned char>&, void*) { return false; },
             nullptr});
        std::string error, warning;
        const auto size = static_cast<unsigned>(bytes.size());
        // The four letters at the start decide between the binary and the text loader, as in
        // JsonOf, so that both look at the same JSON.
        const bool isRead =
            bytes.starts_with("glTF")
                ? loader.LoadBinaryFromMemory(&mFile, &error, &warning,
                                              reinterpret_cast<const unsigned char*>(bytes.data()), size)
                : loader.LoadASCIIFromString(&mFile, &error, &warning, bytes.data(), size, "");
        // Keeps only the first line of the library's message, for a single line in the log.
        if (!isRead) throw std::runtime_error(error.empty() ? "no glTF" : error.substr(0, error.find('\n')));
    }

    struct Clip {
        ClipData data;
        /// The node that each track moves.
        std::vector<int> nodes;
    };

    // Decodes a picture while the library is still loading, and keeps it under its image index for
    // ReadTexture. The library's own image gets only the size. Returning false makes the whole
    // load fail with the text in `error`.
    static bool LoadPicture(tinygltf::Image* image, const int index, std::string* error, std::string*, int, int,
                            const unsigned char* bytes, int size, void* self) {
        auto& reader = *static_cast<ModelReader*>(self);
        // Comes before decoding, which would read the bytes. It needs the buffers and views to be
        // in mFile by now.
        if (!reader.Holds(*image)) {
            *error = "a picture is longer than its buffer";
            return false;
        }
        auto picture = ReadPicture({reinterpret_cast<const char*>(bytes), std::size_t(size)}, reader.mName);
        if (!picture) {
            *error = "a picture is damaged";
            return false;
        }
        image->width = picture->width;
        image->height = picture->height;
        reader.mPictures[index] = std::move(*picture);
        return true;
    }

    /// Whether a picture lies within its buffer, which the library does not check.
    bool Holds(const tinygltf::Image& image) const {
        // Without a view the picture did not come from a buffer, so there is no range to compare.
        if (image.bufferView < 0) return true;
        const tinygltf::BufferView& view = mFile.bufferViews[std::size_t(image.bufferView)];
        const std::size_t length = mFile.buffers[std::size_t(view.buffer)].data.size();
        // Subtracts instead of adding offset and length, whose sum could wrap. In a buffer of 100
        // bytes, a view at 90 may have 10.
        return view.byteOffset <= length && view.byteLength <= length - view.byteOffset;
    }

    template <class T>
    static std::size_t Checked(int index, const std::vector<T>& list) {
        // Negative numbers are sorted out before the cast. The library uses -1 for a missing
        // reference, so a required one that is absent ends here too.
        if (index < 0 || std::size_t(index) >= list.size())
            throw std::runtime_error("something names a part that is not there");
        return std::size_t(index);
    }

    std::shared_ptr<Texture> ReadTexture(const tinygltf::Texture& texture) {
        const auto picture = mPictures.find(texture.source);
        // Each texture gets an object of its own, even where two name the same picture.
        return picture == mPictures.end() ? nullptr : std::make_shared<Texture>(picture->second, true);
    }

    std::shared_ptr<Material> ReadMaterial(const tinygltf::Material& source) {
        const auto& surface = source.pbrMetallicRoughness;
        // Only "BLEND" gets the blended shader; the other alpha modes share the lit one.
        auto material = std::make_shared<Material>(Shader::BuiltIn(source.alphaMode == "BLEND" ? "Blended" : "Lit"));
        material->SetAssetName(source.name);
        const auto& color = surface.baseColorFactor;
        // The library may leave the list empty; the property then stays unset.
        if (color.size() == 4) material->SetVector("_Color", {color[0], color[1], color[2], color[3]});
        if (surface.baseColorTexture.index >= 0)
            material->SetTexture("_MainTex", mTextures[Checked(surface.baseColorTexture.index, mTextures)]);
        return material;
    }

    /// The numbers of one accessor, `parts` for each element, whatever type they are stored in.
    std::vector<float> ReadNumbers(int index, std::size_t parts) {
        const tinygltf::Accessor& accessor = mFile.accessors[Checked(index, mFile.accessors)];
        if (std::size_t(tinygltf::GetNumComponentsInType(std::uint32_t(accessor.type))) != parts)
            throw std::runtime_error("a list has the wrong kind of elements");
        const tinygltf::BufferView& view = mFile.bufferViews[Checked(accessor.bufferView, mFile.bufferViews)];
        const std::vector<unsigned char>& buffer = mFile.buffers[Checked(view.buffer, mFile.buffers)].data;
        const int stride = accessor.ByteStride(view);
        const auto bytes =
            std::size_t(std::max(tinygltf::GetComponentSizeInBytes(std::uint32_t(accessor.componentType)), 0));
        const std::size_t start = view.byteOffset + accessor.byteOffset;
        // The division comes first so that the product after it cannot overflow. With 100 bytes, a
        // start at 40 and elements of 12 bytes set 12 apart, five end at 40 + 48 + 12 = 100 and
        // pass; six would end at 112 and are refused.
        if (stride <= 0 || !bytes || start > buffer.size() ||
            (accessor.count && (accessor.count - 1 > (buffer.size() - start) / std::size_t(stride) ||
                                start + (accessor.count - 1) * std::size_t(stride) + parts * bytes > buffer.size())))
            throw std::runtime_error("a list is longer than its buffer");
        std::vector<float> numbers;
        // Reserved only after the check, when the count is bounded by the size of the buffer.
        numbers.reserve(accessor.count * parts);
        for (std::size_t i = 0; i < accessor.count; ++i)
            for (std::size_t part = 0; part < parts; ++part)
                numbers.push_back(ReadNumber(&buffer[start + i * std::size_t(stride) + part * bytes], accessor));
        return numbers;
    }

    static float ReadNumber(const unsigned char* bytes, const tinygltf::Accessor& accessor) {
        // The value passed in only chooses the type; its content is overwritten. Copying the bytes
        // avoids a read from an unaligned address. Normalized numbers are divided by the type's
        // maximum, and the limit at -1 catches the one value beyond: -128 / 127 would be about
        // -1.008.
        const auto read = [&]<class T>(T value, float most) {
            std::memcpy(&value, bytes, sizeof value);
            return accessor.normalized ? std::max(float(value) / most, -1.0f) : float(value);
        };
        switch (accessor.componentType) {
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return read(std::int8_t(), 127);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return read(std::uint8_t(), 255);
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return read(std::int16_t(), 32767);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return read(std::uint16_t(), 65535);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                // Vertex indices pass through here as well. A float holds whole numbers exactly up
                // to 16,777,216, well above MostCorners, so none is rounded in a mesh that is
                // accepted.
                return read(std::uint32_t(), 1);
            default:
                return read(float(), 1);
        }
    }

    template <class Vector>
    std::vector<Vector> ReadVectors(int index) {
        const std::vector<float> numbers = ReadNumbers(index, std::size_t(Vector::length()));
        std::vector<Vector> vectors(numbers.size() / std::size_t(Vector::length()));
        // Relies on glm vectors being nothing but their floats in a row. An empty list is left out
        // because its pointers may be null.
        if (!numbers.empty()) std::memcpy(vectors.data(), numbers.data(), numbers.size() * sizeof(float));
        return vectors;
    }

    /// The accessors of a primitive's vertices, by what they hold.
    using Attributes = std::map<std::string, int>;
    /// The vertices of a primitive in its mesh.
    struct Vertices {
        std::size_t first = 0, count = 0;
    };

    /// All its primitives as parts of one mesh.
    MeshData ReadShape(const tinygltf::Mesh& source) {
        MeshData data;
        // Thousands of primitives may share their vertices.
        std::map<Attributes, Vertices> known;
        for (const tinygltf::Primitive& primitive : source.primitives) {
            // The library leaves -1 where the file gives no mode, for which glTF prescribes
            // triangles.
            if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1)
                throw std::runtime_error("only triangles can be drawn");
            // The key is the full set of accessors, so primitives that agree in all of them have
            // their vertices read and stored once.
            const auto [row, isNew] = known.try_emplace(primitive.attributes);
            if (isNew) row->second = ReadVertices(primitive.attributes, data);
            AppendPart(primitive, data, row->second);
            // Tested after each primitive, to stop the growth early instead of after the last one.
            if (std::max(data.positions.size(), data.indices.size()) > MostCorners)
                throw std::runtime_error("a mesh has more than 5,000,000 corners");
        }
        // Only when no primitive brought normals; if some did, ReadVertices has already filled in
        // the rest. The indices were checked by AppendPart.
        if (data.normals.empty()) data.ComputeNormals();
        return data;
    }

    // Adds the vertices of one primitive to the lists of the mesh and returns where they stand.
    // Positions are required: without them find gives -1, which ReadNumbers refuses. They come
    // first because their count is the measure for the other lists.
    Vertices ReadVertices(const Attributes& attributes, MeshData& data) {
        const std::size_t first = data.positions.size();
        const auto find = [&](const char* name) {
            const auto row = attributes.find(name);
            return row == attributes.end() ? -1 : row->second;
        };
        for (const glm::vec3 position : ReadVectors<glm::vec3>(find("POSITION")))
            data.positions.push_back(ToOurs(position));
        const std::size_t count = data.positions.size() - first;

        // A list that only some primitives have is filled up for the others.
        const auto append = [&]<class T, class Convert>(std::vector<T>& list, int accessor, T usual,
                                                        const Convert& convert) {
            // A list that nobody has used yet stays empty, so the mesh does without that
            // attribute.
            if (accessor < 0 && list.empty()) return;
            // Fills up for the primitives before this one. If the first had 4 vertices without uvs
            // and this one has 3 with them, the list grows to 4 usual values here and to 7 by the
            // conversion.
            list.resize(first, usual);
            if (accessor >= 0) convert(accessor);
            if (accessor >= 0 && list.size() != first + count)
                throw std::runtime_error("the lists of a mesh differ in length");
            // Has an effect only when this primitive lacks the list; otherwise the length is
            // already right.
            list.resize(first + count, usual);
        };
        append(data.normals, find("NORMAL"), glm::vec3(0, 1, 0), [&](int accessor) {
            for (const glm::vec3 normal : ReadVectors<glm::vec3>(accessor)) data.normals.push_back(ToOurs(normal));
        });
        append(data.uvs, find("TEXCOORD_0"), glm::vec2(0), [&](int accessor) {
            // Pictures count from the top there.
            for (const glm::vec2 uv : ReadVectors<glm::vec2>(accessor)) data.uvs.push_back({uv.x, 1 - uv.y});
        });
        append(data.uvs2, find("TEXCOORD_1"), glm::vec2(0), [&](int accessor) {
            for (const glm::vec2 uv : ReadVectors<glm::vec2>(accessor)) data.uvs2.push_back({uv.x, 1 - uv.y});
        });
        append(data.tangents, find("TANGENT"), glm::vec4(1, 0, 0, 1), [&](int accessor) {
            // Mirroring reverses the cross product of normal and tangent, so the side changes its
            // sign to keep the second tangent in place.
            for (const glm::vec4 tangent : ReadVectors<glm::vec4>(accessor))
                data.tangents.push_back(glm::vec4(ToOurs(glm::vec3(tangent)), -tangent.w));
        });
        append(data.colors, find("COLOR_0"), ByteColor(), [&](int accessor) {
            // glTF allows colours of three or four numbers; with three the alpha is 1.
            const bool hasAlpha = mFile.accessors[Checked(accessor, mFile.accessors)].type == TINYGLTF_TYPE_VEC4;
            const std::vector<float> numbers = ReadNumbers(accessor, hasAlpha ? 4 : 3);
            for (std::size_t i = 0; i + 2 < numbers.size(); i += hasAlpha ? 4 : 3)
                data.colors.push_back(
                    ByteColor(Color{numbers[i], numbers[i + 1], numbers[i + 2], hasAlpha ? numbers[i + 3] : 1}));
        });
        append(data.weights, find("JOINTS_0"), BoneWeights(), [&](int accessor) {
            const auto joints = ReadVectors<glm::vec4>(accessor);
            // Bones without weights fail here, as the missing accessor is -1.
            const auto weights = ReadVectors<glm::vec4>(find("WEIGHTS_0"));
            if (joints.size() != weights.size()) throw std::runtime_error("bones and weights differ in number");
            for (std::size_t i = 0; i < joints.size(); ++i) data.weights.push_back(ToWeights(joints[i], weights[i]));
        });
        return {first, count};
    }

    // Sorts the four bones by falling weight and scales the weights to a sum of 1. Weights 1, 0,
    // 3, 0 give the order 2, 0, 1, 3 and the weights 0.75, 0.25, 0, 0.
    static BoneWeights ToWeights(glm::vec4 joints, glm::vec4 weights) {
        const float sum = weights.x + weights.y + weights.z + weights.w;
        std::array order{0, 1, 2, 3};
        std::ranges::stable_sort(order, std::greater(), [&](int k) { return weights[k]; });
        BoneWeights result;
        for (std::size_t k = 0; k < order.size(); ++k) {
            result.bones[k] = std::uint16_t(joints[order[k]]);
            // When all weights are 0, the first bone gets the full weight instead of a division by
            // 0.
            result.weights[k] = sum > 0 ? weights[order[k]] / sum : float(k == 0);
        }
        return result;
    }

    void AppendPart(const tinygltf::Primitive& primitive, MeshData& data, const Vertices& vertices) {
        std::vector<std::uint32_t> indices;
        // Without an index list the vertices are taken in their order, three for each triangle.
        if (primitive.indices >= 0)
            for (const float index : ReadNumbers(primitive.indices, 1)) indices.push_back(std::uint32_t(index));
        else
            for (std::uint32_t i = 0; i < vertices.count; ++i) indices.push_back(i);
        const auto start = std::uint32_t(data.indices.size());
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
            for (const std::uint32_t index : {indices[i], indices[i + 2], indices[i + 1]}) {
                // Compared with the vertices of this primitive, not of the whole mesh, since the
                // file counts from 0 in each. With first = 100, the corners 0, 1, 2 are stored as
                // 100, 102, 101.
                if (index >= vertices.count) throw std::runtime_error("a triangle names a vertex that is not there");
                data.indices.push_back(std::uint32_t(vertices.first) + index);
            }
        // Added even when it has no triangles, so that parts, primitives and the materials in
        // AddRenderer keep the same numbering.
        data.parts.push_back({start, std::uint32_t(data.indices.size()) - start});
    }

    // Makes a node with all its children. The caller owns the result; mNodes keeps a bare pointer
    // for skins and renderers.
    std::unique_ptr<Node> ReadNode(int index, const std::string& parentPath, std::size_t level) {
        if (level > DeepestLevel) throw std::runtime_error("its nodes stand too deep in each other");
        const std::size_t place = Checked(index, mFile.nodes);
        // Also ends a circle, because a node is entered in mNodes before its children are read.
        if (mNodes[place]) throw std::runtime_error("a node has two parents");
        const tinygltf::Node& source = mFile.nodes[place];
        auto node = std::make_unique<Node>(source.name.empty() ? "Node" + std::to_string(index) : source.name);
        mNodes[place] = node.get();
        // The name of the root is not part of the path: a child "Arm" of "Body" has "Body/Arm".
        mPaths[place] = parentPath.empty() ? node->Name() : parentPath + "/" + node->Name();
        const auto& t = source.translation;
        const auto& r = source.rotation;
        const auto& s = source.scale;
        // glTF gives a node either a matrix or separate values, which is why the steps below act
        // only on lists that are present.
        if (source.matrix.size() == 16) SetPose(*node, ToOurs(glm::mat4(glm::make_mat4(source.matrix.data()))));
        if (t.size() == 3) node->SetLocalPosition(ToOurs(glm::vec3(t[0], t[1], t[2])));
        // The file stores x, y, z, w, while this constructor of glm takes w first.
        if (r.size() == 4)
            node->SetLocalRotation(ToOurs(glm::quat(float(r[3]), float(r[0]), float(r[1]), float(r[2]))));
        // Lengths along the axes are the same after the mirror.
        if (s.size() == 3) node->SetLocalScale({s[0], s[1], s[2]});
        for (const int child : source.children) node->AddPart(ReadNode(child, mPaths[place], level + 1));
        return node;
    }

    static void SetPose(Node& node, const glm::mat4& matrix) {
        // The length of a column is the scale along its axis, and dividing by it leaves the
        // rotation: the column (0, 2, 0) gives scale 2 and direction (0, 1, 0). A length of 0 has
        // no direction, hence the exception.
        const glm::vec3 scale(glm::length(matrix[0]), glm::length(matrix[1]), glm::length(matrix[2]));
        if (scale.x == 0 || scale.y == 0 || scale.z == 0) throw std::runtime_error("a node is flat");
        node.SetLocalPosition(matrix[3]);
        node.SetLocalScale(scale);
        node.SetLocalRotation(glm::quat_cast(
            glm::mat3(glm::vec3(matrix[0]) / scale.x, glm::vec3(matrix[1]) / scale.y, glm::vec3(matrix[2]) / scale.z)));
    }

    // The index of the mesh serves both for `meshes` and for the file's list, which have the same
    // order.
    void AddRenderer(Node& node, const tinygltf::Node& source, const std::vector<std::shared_ptr<Mesh>>& meshes) {
        const std::size_t index = Checked(source.mesh, meshes);
        const std::shared_ptr<Mesh>& mesh = meshes[index];
        std::vector<std::shared_ptr<Material>> materials;
        // One material for each primitive, in the order of the parts that ReadShape made from
        // them.
        for (const tinygltf::Primitive& primitive : mFile.meshes[index].primitives)
            materials.push_back(primitive.material >= 0 ? mMaterials[Checked(primitive.material, mMaterials)]
                                                        : PlainMaterial());
        if (source.skin < 0) {
            const auto renderer = node.Add<MeshRenderer>();
            renderer->mesh = mesh;
            renderer->SetSharedMaterials(materials);
            return;
        }
        const tinygltf::Skin& skin = mFile.skins[Checked(source.skin, mFile.skins)];
        const auto renderer = node.Add<SkinnedMeshRenderer>();
        renderer->mesh = mesh;
        renderer->SetSharedMaterials(materials);
        for (const int joint : skin.joints) renderer->bones.push_back(mNodes[Checked(joint, mNodes)]);
        if (skin.inverseBindMatrices >= 0) {
            const std::vector<float> numbers = ReadNumbers(skin.inverseBindMatrices, 16);
            // The matrices live in the mesh, so they are set through Edit, which also renews the
            // boxes asked for below.
            std::vector<glm::mat4>& binds = mesh->Edit().bindMatrices;
            // Several nodes may use the same mesh; without this the matrices would pile up.
            binds.clear();
            for (std::size_t i = 0; i + 16 <= numbers.size(); i += 16)
                binds.push_back(ToOurs(glm::make_mat4(&numbers[i])));
        }
        // The list of boxes ends at the highest bone with a weight. If that is bone 5 it has 6
        // entries, and the skin must name at least 6 joints.
        if (mesh->BoneBounds().size() > renderer->bones.size())
            throw std::runtime_error("a vertex follows a bone that is not there");
    }

    std::shared_ptr<Material> PlainMaterial() {
        // Made at the first primitive without a material, then shared by all such primitives of
        // the model.
        if (!mPlain) mPlain = std::make_shared<Material>(Shader::BuiltIn("Lit"));
        return mPlain;
    }

    Clip ReadClip(const tinygltf::Animation& source) {
        Clip clip;
        clip.data.name = source.name;
        // Channels that move something other than position, rotation or scale are left out before
        // anything is stored, so that nodes and tracks stay equally long.
        for (const tinygltf::AnimationChannel& channel : source.channels) {
            ClipData::Track track;
            if (channel.target_path == "translation")
                track.part = AnimationClip::Part::Position;
            else if (channel.target_path == "rotation")
                track.part = AnimationClip::Part::Rotation;
            else if (channel.target_path == "scale")
                track.part = AnimationClip::Part::Scale;
            else
                continue;
            clip.nodes.push_back(channel.target_node);
            const tinygltf::AnimationSampler& sampler = source.samplers[Checked(channel.sampler, source.samplers)];
            ReadKeys(sampler, track);
            // The clip is as long as the track that ends last.
            if (!track.times.empty()) clip.data.length = std::max(clip.data.length, track.times.back());
            clip.data.tracks.push_back(std::move(track));
        }
        return clip;
    }

    void ReadKeys(const tinygltf::AnimationSampler& sampler, AnimationClip::Track& track) {
        // Only "STEP" holds each key until the next; the other kinds leave this false.
        track.steps = sampler.interpolation == "STEP";
        track.times = ReadNumbers(sampler.input, 1);
        // Rotations have four numbers and get the same change of signs as in ToOurs. Of the
        // others, positions are mirrored and scales stay.
        if (track.part == AnimationClip::Part::Rotation)
            for (const glm::vec4 value : ReadVectors<glm::vec4>(sampler.output))
                track.values.push_back({value.x, -value.y, -value.z, value.w});
        else
            for (const glm::vec3 value : ReadVectors<glm::vec3>(sampler.output))
                track.values.push_back(
                    glm::vec4(track.part == AnimationClip::Part::Position ? ToOurs(value) : value, 0));
        if (sampler.interpolation == "CUBICSPLINE") {
            // Each key stands between its two tangents, which our clips do without.
            std::vector<glm::vec4> keys;
            // Three values belong to each key, the middle one being the key itself: of six values,
            // numbers 1 and 4 remain.
            for (std::size_t i = 1; i < track.values.size(); i += 3) keys.push_back(track.values[i]);
            track.values = std::move(keys);
        }
        // Compared after the tangents are gone, when there must be one value for each time.
        if (track.values.size() != track.times.size()) throw std::runtime_error("a clip has keys without times");
    }

    std::string mName;
    tinygltf::Model mFile;
    // By image index, which is what a texture names as its source.
    std::map<int, Picture> mPictures;
    std::vector<MeshData> mShapes;
    std::vector<Clip> mClips;
    std::vector<std::shared_ptr<Texture>> mTextures;
    std::vector<std::shared_ptr<Material>> mMaterials;
    std::shared_ptr<Material> mPlain;
    // By node index in the file. The nodes belong to the tree under the root.
    std::vector<Node*> mNodes;
    // By node index as well; empty for a node outside the scene.
    std::vector<std::string> mPaths;
};

}  // namespace

std::function<std::shared_ptr<Model>()> Model::Prepare(std::string_view bytes, const std::string& name) {
    // Holds a copy of the name, because the function returned below outlives this call. After an
    // exception the result is the default of the step's type: false for Read, null for Build.
    const auto guarded = [name](const auto& step) {
        try {
            return step();
        } catch (const std::exception& exception) {
            LogError(name + ": " + exception.what());
            return decltype(step())();
        }
    };
    // Shared because std::function must be able to copy what it holds.
    const auto reader = std::make_shared<ModelReader>(name);
    // The bytes are needed only during this call; the returned function does not hold them. Read
    // returns nothing, so the comma supplies true as the sign of success.
    const bool isRead = guarded([&] { return reader->Read(bytes), true; });
    // After a failed Read the function gives null without logging a second time.
    return [=] { return isRead ? guarded([&] { return reader->Build(); }) : nullptr; };
}

}  // namespace engine
