/*
 * Turns the text of one shader into a Shader, line by line, and gives back null with a logged
 * place when anything is wrong. A line that starts with @ is a directive: it fills the shader or
 * its newest pass, or chooses through mCode the string that collects the plain lines after it.
 * Order matters, since pass directives need a @pass before them and a stage gets only the common
 * code read so far. Checks that need the whole text, and the keyword bits, come after the last
 * line.
 */
#include <algorithm>
#include <boost/describe/enum_from_string.hpp>
#include <sstream>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/render/PanelShaderCode.h"
#include "engine/render/SceneShaderCode.h"
#include "engine/render/Shader.h"

namespace engine {
namespace {

// Words must match the enumerators' names exactly, also in upper and lower case; anything else
// ends the parsing.
template <class T>
T Named(const std::string& word) {
    T value{};
    if (!boost::describe::enum_from_string(word.c_str(), value))
        throw std::runtime_error("there is no \"" + word + "\" here");
    return value;
}

float NumberOf(const std::string& word) {
    const auto number = ParseReal(word);
    if (!number) throw std::runtime_error("\"" + word + "\" is no number");
    return static_cast<float>(*number);
}

}  // namespace

/// Reads the lines of one shader file.
class ShaderParser {
public:
    explicit ShaderParser(Shader& shader) : mShader(shader) {}

    void Read(std::string_view text) {
        ReadLines(text);
        if (mShader.mPasses.empty()) throw std::runtime_error("there is no @pass");
        // The shifts below need this order: with at most 30 keywords, the highest bit is 1 << 29.
        // A pass gets just the bits of the keywords it mentions, so the third keyword declared
        // adds 4 to it.
        if (mShader.mPasses.size() > 50) throw std::runtime_error("more than 50 passes");
        if (mShader.mKeywords.size() > 30) throw std::runtime_error("more than 30 keywords");
        for (ShaderPass& pass : mShader.mPasses)
            for (std::size_t i = 0; i < mShader.mKeywords.size(); ++i)
                if (pass.Mentions(mShader.mKeywords[i])) pass.keywords |= KeywordBits(1) << i;
        for (const char* copy : {"_SceneColor", "_SceneDepth"})
            if (mShader.Mentions(copy)) mShader.mCopies.emplace_back(copy);
    }
    int Line() const { return mLine; }

private:
    void ReadLines(std::string_view text) {
        // mLine goes up only after a line has been read, so when ReadLine throws, it still holds
        // the number of the line to blame.
        for (; !text.empty(); ++mLine) {
            const auto end = std::min(text.find('\n'), text.size());
            ReadLine(text.substr(0, end));
            text.remove_prefix(std::min(end + 1, text.size()));
        }
    }

    void Include(const std::string& name) {
        const char* code = name == "Scene" ? SceneShaderCode : name == "Panel" ? PanelShaderCode : nullptr;
        if (!code) throw std::runtime_error("there is no code \"" + name + "\" to include");
        const int line = mLine;
        // The built-in code takes the same way as the file's own lines, so it may hold directives,
        // and its plain lines go to whatever mCode points to. It also moves mLine on, which is why
        // the count is put back afterwards.
        ReadLines(code);
        mLine = line;
        // Plain text after an @include belongs to no stage until another directive opens one.
        mCode = nullptr;
    }

    void ReadLine(std::string_view line) {
        const auto first = line.find_first_not_of(" \t\r");
        if (first != std::string_view::npos && line[first] == '@')
            return ReadDirective(std::string(line.substr(first + 1)));
        // Inside a stage, blank lines and comments are kept too, so that the lines the driver
        // counts stay in step with the file.
        if (mCode)
            mCode->append(line).append("\n");
        else if (first != std::string_view::npos && !line.substr(first).starts_with("//"))
            throw std::runtime_error("this belongs into no stage");
    }

    void ReadDirective(const std::string& line) {
        std::istringstream stream(line);
        std::vector<std::string> words;
        // The directive's name is word 0, so its arguments start at 1. A comment is noticed only
        // where a word begins with the slashes: "a//b" stays one word.
        for (std::string word; stream >> word && !word.starts_with("//");) words.push_back(word);
        const std::string name = words.empty() ? "" : words.front();
        const auto word = [&](std::size_t index) -> const std::string& {
            if (index >= words.size()) throw std::runtime_error("@" + name + " needs more words");
            return words[index];
        };

        if (name == "common") return Begin(mCommon);
        if (name == "include") return Include(word(1));
        if (name == "pass") return BeginPass(word(1));
        if (name == "queue")
            mShader.mQueue = ToInt32(NumberOf(word(1)));
        else if (name == "keywords")
            mShader.mKeywords.insert(mShader.mKeywords.end(), words.begin() + 1, words.end());
        else if (name == "texture")
            DeclareTexture(words, word(1));
        else if (name == "float")
            Declare(word(1), NumberOf(word(2)));
        else if (name == "color" || name == "vector")
            Declare(word(1), glm::vec4(NumberOf(word(2)), NumberOf(word(3)), NumberOf(word(4)),
                                       words.size() > 5 ? NumberOf(words[5]) : 1));
        else
            ReadPassDirective(name, words, word);
    }

    template <class Word>
    void ReadPassDirective(const std::string& name, const std::vector<std::string>& words, const Word& word) {
        // Directives that ReadDirective does not know end up here, so a misspelt one before the
        // first @pass is reported as being outside of a pass.
        if (mShader.mPasses.empty()) throw std::runtime_error("there is no @" + name + " outside of a pass");
        ShaderPass& pass = mShader.mPasses.back();
        RenderState& state = pass.state;
        if (name == "vertex" || name == "fragment") {
            Begin(name == "vertex" ? pass.vertex : pass.fragment);
        } else if (name == "blend") {
            ReadFactor(word(1), state.source, pass.sourceProperty);
            ReadFactor(word(2), state.target, pass.targetProperty);
            // Alpha has factors of its own only when both are given, which makes five words with
            // the name. With fewer, it takes those of the color.
            state.sourceAlpha = words.size() > 4 ? Named<BlendFactor>(words[3]) : state.source;
            state.targetAlpha = words.size() > 4 ? Named<BlendFactor>(words[4]) : state.target;
        } else if (name == "blendop") {
            state.operation = Named<BlendOperation>(word(1));
        } else if (name == "depth") {
            state.depthTest = Named<CompareFunction>(word(1));
            state.depthWrite = ReadSwitch(word(2));
        } else if (name == "cull") {
            state.cull = Named<Cull>(word(1));
        } else if (name == "offset") {
            state.depthSlope = NumberOf(word(1));
            state.depthOffset = NumberOf(word(2));
        } else if (name == "colormask") {
            // Starts from nothing, then adds a bit for each letter found: "RGA" gives 1 + 2 + 8 =
            // 11. Other characters add nothing, so "0" turns all channels off.
            state.colorMask = 0;
            for (const char channel : word(1))
                if (const auto bit = std::string_view("RGBA").find(channel); bit != std::string_view::npos)
                    state.colorMask = std::uint8_t(state.colorMask | 1 << bit);
        } else if (name == "stencil") {  // reference, comparison, operation when it passes
            state.stencil.enabled = true;
            state.stencil.reference = std::uint8_t(ToInt32(NumberOf(word(1))));
            state.stencil.compare = Named<CompareFunction>(word(2));
            state.stencil.pass = Named<StencilOperation>(word(3));
        } else {
            throw std::runtime_error("there is no @" + name);
        }
    }

    // The words after the name are optional, but go by position: a wrap can only be given after
    // the plain texture.
    void DeclareTexture(const std::vector<std::string>& words, const std::string& name) {
        TextureSlot slot{name};
        if (words.size() > 2) slot.plain = words[2];
        if (words.size() > 3) slot.wrap = Named<TextureWrap>(words[3]);
        mShader.mTextures.push_back(std::move(slot));
        mShader.mProperties.emplace_back(name);
    }
    void Declare(const std::string& name, PropertyValue value) {
        mShader.mDefaults.Set(name, std::move(value));
        mShader.mProperties.emplace_back(name);
    }

    // A word in brackets names a property instead of a factor: "[_SrcBlend]" has 11 characters, of
    // which the middle 9 are kept. The factor itself then stays as it was.
    static void ReadFactor(const std::string& word, BlendFactor& factor, std::optional<PropertyId>& property) {
        if (word.starts_with('[') && word.ends_with(']'))
            property = PropertyId(std::string_view(word).substr(1, word.size() - 2));
        else
            factor = Named<BlendFactor>(word);
    }

    static bool ReadSwitch(const std::string& word) {
        if (word != "On" && word != "Off") throw std::runtime_error("\"" + word + "\" is neither On nor Off");
        return word == "On";
    }

    void BeginPass(const std::string& tag) {
        mShader.mPasses.push_back({.tag = tag});
        // mCode may still point into the pass before. Text is refused until @vertex or @fragment
        // opens a stage of the new pass.
        mCode = nullptr;
    }

    /// Common code stands before the code of each stage.
    void Begin(std::string& code) {
        // Counted before the copy is made, so that a short text with many stages cannot fill the
        // memory. With 1 MiB of common code, 16 stages are allowed and the next one throws.
        mCopied += mCommon.size();
        if (mCopied > MostCopied) throw std::runtime_error("there is too much common code for so many stages");
        mCode = &code;
        // A stage starts afresh with the common code of this moment; common code that follows
        // later does not reach it. A second @common goes on behind the first.
        if (&code != &mCommon) code = mCommon;
        code += "#line " + std::to_string(mLine + 1) + "\n";
    }

    static constexpr std::size_t MostCopied = 16 << 20;

    Shader& mShader;
    std::string mCommon;
    /// How much common code all stages have together.
    std::size_t mCopied = 0;
    // Where plain lines go: mCommon or a stage of the newest pass. Null while no code is open.
    std::string* mCode = nullptr;
    int mLine = 1;
};

std::shared_ptr<Shader> Shader::Parse(std::string_view text, const std::string& name) {
    auto shader = std::make_shared<Shader>();
    shader->SetAssetName(name);
    // Stands outside of the try block so that the handler can still ask for the line. A shader
    // that was only half read is dropped there.
    ShaderParser parser(*shader);
    try {
        parser.Read(WithoutMark(text));
        return shader;
    } catch (const std::exception& exception) {
        LogError(name + ":" + std::to_string(parser.Line()) + ": " + exception.what());
        return nullptr;
    }
}

}  // namespace engine
