#include "benchmarks/DriverCalls.h"

#include <GLES3/gl3.h>
#include <dlfcn.h>

#include <cstring>
#include <map>
#include <string>
#include <vector>

namespace {

struct Counter {
    bool isOn = false;
    DriverCalls calls;
    /// By the call and what it was about, such as the place in a program.
    std::map<std::vector<long>, std::string> said;
    long program = 0, unit = 0;
};
Counter counter;
bool isDrawing = true;

template <class T>
std::string Bytes(const T* first, long count) {
    return {reinterpret_cast<const char*>(first), std::size_t(count) * sizeof(T)};
}

void Choose() {
    ++counter.calls.all;
}
void Work() {
    ++counter.calls.all;
    ++counter.calls.needed;
}
void Say(std::vector<long> about, const std::string& value) {
    std::string& before = counter.said[std::move(about)];
    before == value ? Choose() : Work();
    before = value;
}
template <class... Values>
void Say(std::vector<long> about, Values... values) {
    const long list[] = {long(values)...};
    Say(std::move(about), Bytes(list, sizeof...(values)));
}
void SayNumbers(GLint place, const GLfloat* numbers, long count) {
    Say({__LINE__, counter.program, place}, Bytes(numbers, count));
}

}  // namespace

DriverCalls CountDriverCalls(const std::function<void()>& work) {
    counter.calls = {};
    counter.isOn = true;
    work();
    counter.isOn = false;
    return counter.calls;
}

NothingDrawn::NothingDrawn() {
    isDrawing = false;
}
NothingDrawn::~NothingDrawn() {
    isDrawing = true;
}

// The program finds these before those of the driver's library. Calls that no frame makes, such as compiling, are
// missing.
#define DRIVER_CALL(name, parameters, arguments, note) DRIVER_CALL_IF(true, name, parameters, arguments, note)
#define DRIVER_CALL_IF(isWanted, name, parameters, arguments, note)                                        \
    extern "C" void GL_APIENTRY name parameters {                                                          \
        static const auto real = reinterpret_cast<void(GL_APIENTRY*) parameters>(dlsym(RTLD_NEXT, #name)); \
        if (counter.isOn) note;                                                                            \
        if (isWanted) real arguments;                                                                      \
    }

DRIVER_CALL_IF(isDrawing, glDrawElements, (GLenum a, GLsizei b, GLenum c, const void* d), (a, b, c, d), Work())
DRIVER_CALL_IF(isDrawing, glClear, (GLbitfield a), (a), Work())
DRIVER_CALL(glInvalidateFramebuffer, (GLenum a, GLsizei b, const GLenum* c), (a, b, c), Work())
DRIVER_CALL(glBufferData, (GLenum a, GLsizeiptr b, const void* c, GLenum d), (a, b, c, d), Work())
DRIVER_CALL(glBufferSubData, (GLenum a, GLintptr b, GLsizeiptr c, const void* d), (a, b, c, d), Work())
DRIVER_CALL(glTexSubImage2D,
            (GLenum a, GLint b, GLint c, GLint d, GLsizei e, GLsizei f, GLenum g, GLenum h, const void* i),
            (a, b, c, d, e, f, g, h, i), Work())
DRIVER_CALL_IF(isDrawing, glGenerateMipmap, (GLenum a), (a), Work())

DRIVER_CALL(glActiveTexture, (GLenum a), (a), (counter.unit = long(a), Choose()))
DRIVER_CALL(glBindBuffer, (GLenum a, GLuint b), (a, b), Choose())
DRIVER_CALL(glPixelStorei, (GLenum a, GLint b), (a, b), Choose())
DRIVER_CALL(glEnableVertexAttribArray, (GLuint a), (a), Choose())
DRIVER_CALL(glDisableVertexAttribArray, (GLuint a), (a), Choose())
DRIVER_CALL(glVertexAttribPointer, (GLuint a, GLint b, GLenum c, GLboolean d, GLsizei e, const void* f),
            (a, b, c, d, e, f), Choose())
DRIVER_CALL(glVertexAttribIPointer, (GLuint a, GLint b, GLenum c, GLsizei d, const void* e), (a, b, c, d, e), Choose())

DRIVER_CALL(glUseProgram, (GLuint a), (a), (counter.program = long(a), Say({__LINE__}, a)))
DRIVER_CALL(glBindVertexArray, (GLuint a), (a), Say({__LINE__}, a))
DRIVER_CALL(glBindFramebuffer, (GLenum a, GLuint b), (a, b), Say({__LINE__, long(a)}, b))
DRIVER_CALL(glBindTexture, (GLenum a, GLuint b), (a, b), Say({__LINE__, counter.unit, long(a)}, b))
DRIVER_CALL(glTexParameteri, (GLenum a, GLenum b, GLint c), (a, b, c),
            Say({__LINE__, counter.unit, long(a), long(b)}, c))
DRIVER_CALL(glUniform1i, (GLint a, GLint b), (a, b), Say({__LINE__, counter.program, a}, b))
DRIVER_CALL(glUniform1fv, (GLint a, GLsizei b, const GLfloat* c), (a, b, c), SayNumbers(a, c, b))
DRIVER_CALL(glUniform2fv, (GLint a, GLsizei b, const GLfloat* c), (a, b, c), SayNumbers(a, c, 2 * b))
DRIVER_CALL(glUniform3fv, (GLint a, GLsizei b, const GLfloat* c), (a, b, c), SayNumbers(a, c, 3 * b))
DRIVER_CALL(glUniform4fv, (GLint a, GLsizei b, const GLfloat* c), (a, b, c), SayNumbers(a, c, 4 * b))
DRIVER_CALL(glUniformMatrix4fv, (GLint a, GLsizei b, GLboolean c, const GLfloat* d), (a, b, c, d),
            SayNumbers(a, d, 16 * b))

DRIVER_CALL(glViewport, (GLint a, GLint b, GLsizei c, GLsizei d), (a, b, c, d), Say({__LINE__}, a, b, c, d))
DRIVER_CALL(glScissor, (GLint a, GLint b, GLsizei c, GLsizei d), (a, b, c, d), Say({__LINE__}, a, b, c, d))
DRIVER_CALL(glEnable, (GLenum a), (a), Say({0, long(a)}, 1))
DRIVER_CALL(glDisable, (GLenum a), (a), Say({0, long(a)}, 0))
DRIVER_CALL(glBlendFuncSeparate, (GLenum a, GLenum b, GLenum c, GLenum d), (a, b, c, d), Say({__LINE__}, a, b, c, d))
DRIVER_CALL(glBlendEquation, (GLenum a), (a), Say({__LINE__}, a))
DRIVER_CALL(glDepthFunc, (GLenum a), (a), Say({__LINE__}, a))
DRIVER_CALL(glDepthMask, (GLboolean a), (a), Say({__LINE__}, a))
DRIVER_CALL(glColorMask, (GLboolean a, GLboolean b, GLboolean c, GLboolean d), (a, b, c, d),
            Say({__LINE__}, a, b, c, d))
DRIVER_CALL(glClearColor, (GLfloat a, GLfloat b, GLfloat c, GLfloat d), (a, b, c, d),
            Say({__LINE__}, a * 255, b * 255, c * 255, d * 255))
DRIVER_CALL(glCullFace, (GLenum a), (a), Say({__LINE__}, a))
DRIVER_CALL(glFrontFace, (GLenum a), (a), Say({__LINE__}, a))
DRIVER_CALL(glPolygonOffset, (GLfloat a, GLfloat b), (a, b), Say({__LINE__}, a * 1000, b * 1000))
DRIVER_CALL(glStencilFunc, (GLenum a, GLint b, GLuint c), (a, b, c), Say({__LINE__}, a, b, c))
DRIVER_CALL(glStencilOp, (GLenum a, GLenum b, GLenum c), (a, b, c), Say({__LINE__}, a, b, c))
DRIVER_CALL(glStencilMask, (GLuint a), (a), Say({__LINE__}, a))
