/*
 * Carries out the Gpu interface with OpenGL ES calls on the context that is current. The object
 * mirrors part of GL's state (target, render state, program, vertices, textures by unit), so that
 * UseState and its like can skip what is already set; code that changes one of these behind its
 * back has to put it back or correct the record. Kinds and formats are looked up by GL's own ids,
 * and sizes are reported to MemoryUse as things are made, filled and dropped. The constructor
 * already talks to GL, so the context must exist before MakeGles is called.
 */
#include <GLES3/gl32.h>

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

#include "host/device/Device.h"
#include "host/device/MemoryUse.h"
#include "host/draw/Gpu.h"

namespace host {
namespace {

// One past the last unit that `textures_` records, so Bind can change it without making
// UseTexture's record wrong.
constexpr int kUploadUnit = Gpu::kMostTextures;  // no shader reads it

// GL numbers its comparisons in the same order from GL_NEVER on: 4 gives GL_NEVER + 3, which is
// GL_LEQUAL. 0 means off and lets everything pass.
GLenum Compare(uint8_t value) { return value ? GLenum(GL_NEVER + value - 1) : GL_ALWAYS; }
// The place in the list is the number in RenderState: 5 and 10 give the usual mix by source alpha.
// 9 has no meaning there and only fills its place; it gives GL_ONE, as do numbers past the end.
GLenum Blend(uint8_t value) {
  static const GLenum factors[] = {GL_ZERO,
                                   GL_ONE,
                                   GL_DST_COLOR,
                                   GL_SRC_COLOR,
                                   GL_ONE_MINUS_DST_COLOR,
                                   GL_SRC_ALPHA,
                                   GL_ONE_MINUS_SRC_COLOR,
                                   GL_DST_ALPHA,
                                   GL_ONE_MINUS_DST_ALPHA,
                                   GL_ONE,
                                   GL_ONE_MINUS_SRC_ALPHA};
  return value < std::size(factors) ? factors[value] : GLenum(GL_ONE);
}
// 3 and 4 stop at the ends of the range, while 6 and 7 wrap round, so that 255 increased becomes
// 0. Unknown numbers keep the stencil as it is.
GLenum StencilOp(uint8_t value) {
  static const GLenum ops[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};
  return value < std::size(ops) ? ops[value] : GLenum(GL_KEEP);
}
void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

constexpr GLenum kAnisotropy = 0x84FE, kMostAnisotropy = 0x84FF;  // of an extension

bool Has(const char* extension) {
  const GLubyte* all = glGetString(GL_EXTENSIONS);
  return all && std::strstr(reinterpret_cast<const char*>(all), extension);
}

// Mesa's own renderers without a GPU read every texel that lies between two pixels, whatever the limit. Of a surface that is seen
// edge on these are billions: the game would stand still for good.
bool FiltersWithoutLimit() {
  const GLubyte* name = glGetString(GL_RENDERER);
  return name && (std::strstr(reinterpret_cast<const char*>(name), "llvmpipe") ||
                  std::strstr(reinterpret_cast<const char*>(name), "softpipe"));
}

// `inner` is how the device stores a pixel; `outer` and `type` describe the pixels that an upload
// hands over.
struct GlFormat {
  GLenum inner, outer, type;
};
// In the order of TextureFormat, as is the table in BytesOf: a new format needs its entry in both.
// The float formats take GL_FLOAT even where they are stored smaller; GL converts them.
GlFormat Of(TextureFormat format) {
  static const GlFormat all[] = {{GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE},
                                 {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
                                 {GL_R11F_G11F_B10F, GL_RGB, GL_FLOAT},
                                 {GL_RGBA16F, GL_RGBA, GL_FLOAT},
                                 {GL_RGBA32F, GL_RGBA, GL_FLOAT},
                                 {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8},
                                 {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT}};
  return all[size_t(format)];
}

// Gives 0 and the start of the compiler's log on failure, with nothing left to delete. On success
// the caller owns the shader.
GLuint Compile(GLenum kind, const std::string& text, std::string& error) {
  GLuint shader = glCreateShader(kind);
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char log[1024] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  error = log;
  glDeleteShader(shader);
  return 0;
}

// Keeps the program's memory figures up with things of one kind.
class Sizes {
 public:
  // Gles doesn't drop its objects one by one when it goes, so what is still counted is taken off
  // here.
  ~Sizes() {
    for (int64_t bytes : bytes_) MemoryUse::AddGraphics(-bytes);
  }
  // Only the difference is reported: 100 bytes and then 40 for the same id add 100 and then -60.
  // Dropping sets 0, which matters because GL hands out ids again.
  void Set(GpuId id, int64_t bytes) {
    if (id >= bytes_.size()) bytes_.resize(id + 1);
    MemoryUse::AddGraphics(bytes - bytes_[id]);
    bytes_[id] = bytes;
  }

 private:
  std::vector<int64_t> bytes_;
};
// Counts one level without its mips. The product is made in 64 bits, since 16384 x 16384 pixels of
// 16 bytes are 2^32 bytes.
int64_t BytesOf(TextureFormat format, int width, int height) {
  constexpr int kPixel[] = {4, 1, 4, 8, 16, 4, 4};
  return int64_t(kPixel[int(format)]) * width * height;
}

class Gles final : public Gpu {
 public:
  Gles() {
    // Stays on, as glClear heeds the scissor but not the viewport. Whoever turns it off for a
    // moment turns it on again.
    glEnable(GL_SCISSOR_TEST);
    // GL's own default is the other way round. This matches `mirrored_` being false.
    glFrontFace(GL_CW);
    // Rows come without padding. With GL's default of 4, a row of five one-byte pixels would be
    // taken to be 8 bytes long.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glVertexAttrib4f(3, 1, 1, 1, 1);  // a mesh without colours is white
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples_);
    // Where this isn't asked, `mostAnisotropy_` stays 0 and SampleTexture leaves the setting
    // alone.
    if (Has("GL_EXT_texture_filter_anisotropic") && !FiltersWithoutLimit()) glGetIntegerv(kMostAnisotropy, &mostAnisotropy_);
    floatTargets_ = Has("GL_EXT_color_buffer_float");
    halfTargets_ = floatTargets_ || Has("GL_EXT_color_buffer_half_float");
  }

  GpuId MakeBuffer() override {
    GLuint id;
    glGenBuffers(1, &id);
    return id;
  }
  void FillBuffer(GpuId buffer, BufferUse use, const void* data, size_t bytes) override {
    // Bound as indices, a buffer would change the vertices in use.
    UseVertices(0);
    GLenum target = use == BufferUse::Vertices ? GL_ARRAY_BUFFER : GL_ELEMENT_ARRAY_BUFFER;
    glBindBuffer(target, buffer);
    // Gives the buffer new storage instead of writing into the old one, so the size may change and
    // draws already issued keep their data.
    glBufferData(target, GLsizeiptr(bytes), data, GL_STREAM_DRAW);
    bufferSizes_.Set(buffer, int64_t(bytes));
  }
  void DropBuffer(GpuId buffer) override {
    glDeleteBuffers(1, &buffer);
    bufferSizes_.Set(buffer, 0);
  }

  // The vertex array records the index buffer and, with each attribute, the buffer bound at that
  // moment, so both are bound before Attributes runs. FillBuffer keeps the id, so the array stays
  // valid when the content is replaced. The new array is left in use.
  GpuId MakeVertices(GpuId buffer, GpuId indices, std::span<const GpuAttribute> layout, int stride) override {
    GLuint id;
    glGenVertexArrays(1, &id);
    UseVertices(id);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    Attributes(layout, stride, 0, 0);
    return id;
  }
  void DropVertices(GpuId vertices) override {
    // GL falls back to array 0 when the bound one is deleted. Without this a new array with the
    // same id would seem to be in use already and never be bound.
    if (vertices == vertices_) vertices_ = 0;
    glDeleteVertexArrays(1, &vertices);
  }

  bool CanDrawInto(TextureFormat format) override {
    // Half floats have an extension of their own; the other float formats need the full one.
    // Formats without floats can be drawn into anyway.
    return format == TextureFormat::RgbaHalf ? halfTargets_ : !HoldsFloats(format) || floatTargets_;
  }
  GpuId MakeTexture(TextureFormat format, int width, int height, int faces) override {
    GLuint id;
    glGenTextures(1, &id);
    if (id >= kinds_.size()) kinds_.resize(id + 1);
    // Bind, Face and UseTexture look the kind up by id, so it has to be known before the first
    // Bind.
    kinds_[id] = faces == 6 ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    textureSizes_.Set(id, BytesOf(format, width, height) * faces);
    Bind(id);
    auto [inner, outer, type] = Of(format);
    // Only reserves the storage: the pixels are undefined until they are filled, emptied or drawn.
    // GL's default filter also expects mips, so a texture without them needs SampleTexture before
    // shaders can read it.
    for (int face = 0; face < faces; ++face) glTexImage2D(Face(id, face), 0, GLint(inner), width, height, 0, outer, type, nullptr);
    // Makes a shadow sampler return the result of a comparison instead of the stored depth.
    if (format == TextureFormat::Shadow) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    return id;
  }
  void FillTexture(GpuId texture, TextureFormat format, int face, int x, int y, int width, int height,
                   const void* pixels) override {
    Bind(texture);
    // Lives outside the block because `pixels` points into it until the upload is done.
    std::vector<Vec3> withoutAlpha;
    // This format is uploaded as three floats a pixel while callers bring four: two pixels shrink
    // from 32 bytes to 24.
    if (format == TextureFormat::R11G11B10) {
      withoutAlpha.assign(static_cast<const Vec4*>(pixels), static_cast<const Vec4*>(pixels) + width * height);
      pixels = withoutAlpha.data();
    }
    glTexSubImage2D(Face(texture, face), 0, x, y, width, height, Of(format).outer, Of(format).type, pixels);
  }
  void EmptyTexture(GpuId texture) override {
    constexpr float kNothing[4] = {};
    // The clear below heeds the colour mask, and the default state writes all four channels.
    UseState({});
    // Otherwise only the rectangle of the last UseTarget would be emptied.
    glDisable(GL_SCISSOR_TEST);
    Lend(GL_DRAW_FRAMEBUFFER, texture);
    glClearBufferfv(GL_COLOR, 0, kNothing);
    Lend(GL_DRAW_FRAMEBUFFER, 0);
    // Lend has bound its own framebuffer for drawing, so the target in use is brought back.
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target_);
    glEnable(GL_SCISSOR_TEST);
  }
  void MakeMips(GpuId texture) override {
    Bind(texture);
    glGenerateMipmap(kinds_[texture]);
  }
  void SampleTexture(GpuId texture, const Sampling& sampling) override {
    auto [filter, wrap, mips, firstMip, anisotropy] = sampling;
    Bind(texture);
    GLenum kind = kinds_[texture];
    GLint large = filter == Filter::Point ? GL_NEAREST : GL_LINEAR, small = large;
    // Enlarging never uses mips, so only the filter for shrinking changes. Bilinear takes the
    // nearest mip, trilinear mixes two.
    if (mips)
      small = filter == Filter::Point      ? GL_NEAREST_MIPMAP_NEAREST
              : filter == Filter::Bilinear ? GL_LINEAR_MIPMAP_NEAREST
                                           : GL_LINEAR_MIPMAP_LINEAR;
    GLint edge = wrap == Wrap::Repeat ? GL_REPEAT : wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_MIRRORED_REPEAT;
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, large);
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, small);
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, edge);
    // -1000 is GL's default, so a `firstMip` of 0 also undoes an earlier limit. With 2, levels 0
    // and 1 are never read.
    glTexParameterf(kind, GL_TEXTURE_MIN_LOD, firstMip ? float(firstMip) : -1000);
    if (mostAnisotropy_) glTexParameteri(kind, kAnisotropy, std::min<GLint>(anisotropy, mostAnisotropy_));
  }
  void DropTexture(GpuId texture) override {
    // GL unbinds a deleted texture from the units of this context. If the record kept the id, a
    // later texture that gets the same one would not be bound.
    for (GpuId& bound : textures_)
      if (bound == texture) bound = 0;
    glDeleteTextures(1, &texture);
    textureSizes_.Set(texture, 0);
  }

  // Builds the framebuffer at the read binding, so the target being drawn into stays bound. With
  // several samples the texture itself isn't attached: the pixels land in a renderbuffer until
  // Resolve copies them.
  GpuId MakeTarget(GpuId texture, TextureFormat format, int width, int height, bool depth, int samples) override {
    GLuint id;
    glGenFramebuffers(1, &id);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, id);
    if (id >= targets_.size()) targets_.resize(id + 1);
    // Also forgets the buffers of an earlier target that had the same id.
    Target& target = targets_[id] = {format};
    GLint most = 0;  // none for some formats
    // GL lists the sample counts from the highest down, so the first one is the limit. It writes
    // nothing for a format that has none, and `most` stays 0.
    if (samples > 1) glGetInternalformativ(GL_RENDERBUFFER, Of(format).inner, GL_SAMPLES, 1, &most);
    // Asked for 8 where the format allows 4, this gives 4. Asked for 1, `most` is still 0 and so
    // is the result, which means drawing straight into the texture.
    samples = std::min({samples, most, mostSamples_});
    auto attach = [&](GLuint& buffer, GLenum inner, GLenum place) {
      glGenRenderbuffers(1, &buffer);
      glBindRenderbuffer(GL_RENDERBUFFER, buffer);
      // 0 samples make a plain buffer. Colours and depth share one count, without which GL would
      // call the framebuffer incomplete.
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, inner, width, height);
      glFramebufferRenderbuffer(GL_READ_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    GLenum place = format == TextureFormat::Depth    ? GL_DEPTH_STENCIL_ATTACHMENT
                   : format == TextureFormat::Shadow ? GL_DEPTH_ATTACHMENT
                                                     : GL_COLOR_ATTACHMENT0;
    if (samples) attach(target.buffers[0], Of(format).inner, place);
    else glFramebufferTexture2D(GL_READ_FRAMEBUFFER, place, GL_TEXTURE_2D, texture, 0);
    if (depth && !HoldsDepth(format)) attach(target.buffers[1], GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    int64_t own =
        (samples ? BytesOf(format, width, height) : 0) + (target.buffers[1] ? BytesOf(TextureFormat::Depth, width, height) : 0);
    // The texture is counted elsewhere. 100 x 100 pixels of Rgba8 with depth add 40000 bytes with
    // one sample, and (40000 + 40000) x 4 = 320000 with four.
    targetSizes_.Set(id, own * std::max(samples, 1));
    return id;
  }
  void DropTarget(GpuId target) override {
    if (target == target_) target_ = 0;
    // GL ignores ids of 0, so targets without buffers of their own need no check.
    glDeleteRenderbuffers(2, targets_[target].buffers);
    glDeleteFramebuffers(1, &target);
    targetSizes_.Set(target, 0);
  }

  GpuId MakeProgram(const std::string& vertexText, const std::string& fragmentText, std::span<const std::string> attributes,
                    std::string& error) override {
    GLuint vertex = Compile(GL_VERTEX_SHADER, vertexText, error);
    // Skipped when the vertex shader has failed, so that `error` keeps its log.
    GLuint fragment = vertex ? Compile(GL_FRAGMENT_SHADER, fragmentText, error) : 0;
    GLuint program = 0;
    if (fragment) {
      program = glCreateProgram();
      glAttachShader(program, vertex);
      glAttachShader(program, fragment);
      // Locations count only from the next link on, so they are set before it. An empty name
      // leaves its number free: of "a", "" and "b", the last gets 2.
      for (size_t i = 0; i < attributes.size(); ++i)
        if (!attributes[i].empty()) glBindAttribLocation(program, GLuint(i), attributes[i].c_str());
      glLinkProgram(program);
      GLint good = 0;
      glGetProgramiv(program, GL_LINK_STATUS, &good);
      if (!good) {
        char log[1024] = "";
        glGetProgramInfoLog(program, sizeof log, nullptr, log);
        error = log;
        glDeleteProgram(program);
        program = 0;
      }
    }
    // GL ignores 0 here, and keeps attached shaders until their program goes.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    return program;
  }
  void DropProgram(GpuId program) override {
    // GL keeps a deleted program while it is in use. Forgetting it here makes the next UseProgram
    // switch even if the new program has the same id.
    if (program == program_) program_ = 0;
    glDeleteProgram(program);
  }
  int UniformLocation(GpuId program, const std::string& name) override { return glGetUniformLocation(program, name.c_str()); }

  // Binds without comparing, since other methods move the draw binding; they read `target_` to put
  // it back.
  void UseTarget(GpuId target, int x, int y, int width, int height) override {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target_ = target);
    glViewport(x, y, width, height);
    glScissor(x, y, width, height);
  }
  void Clear(const Color* color, bool depth) override {
    if (!Paints) return;
    // glClear heeds the write masks, so they are opened and the rest is left as it was. This goes
    // through UseState to keep the record true, and the opened masks stay until the next UseState.
    RenderState open = state_;
    open.colorMask = 15;
    open.zWrite = 1;
    open.stencilWriteMask = 255;
    UseState(open);
    if (color) glClearColor(color->r, color->g, color->b, color->a);
    glClear((color ? GL_COLOR_BUFFER_BIT : 0u) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
  }

  void UseState(const RenderState& s) override {
    // GL starts with other values than RenderState does, such as no depth test, so the first call
    // goes through even if the states look equal.
    if (known_ && s == state_) return;
    // One and zero for both colour and alpha simply replace the target, which needs no blending.
    Switch(GL_BLEND, s.srcBlend != 1 || s.dstBlend != 0 || s.srcBlendAlpha != 1 || s.dstBlendAlpha != 0);
    glBlendFuncSeparate(Blend(s.srcBlend), Blend(s.dstBlend), Blend(s.srcBlendAlpha), Blend(s.dstBlendAlpha));
    Switch(GL_CULL_FACE, s.cull != 0);
    glCullFace(s.cull == 1 ? GL_FRONT : GL_BACK);
    // With the test off GL writes no depth either, whatever `zWrite` says. 8 keeps it on and lets
    // everything pass, which does write.
    Switch(GL_DEPTH_TEST, s.zTest != 0);
    glDepthFunc(Compare(s.zTest));
    glDepthMask(s.zWrite != 0);
    // 14, for example, writes red, green and blue and spares alpha.
    glColorMask(s.colorMask & 8, s.colorMask & 4, s.colorMask & 2, s.colorMask & 1);
    // Always passing and keeping the value has no effect, so the test can be off.
    Switch(GL_STENCIL_TEST, s.stencilCompare != 8 || s.stencilPass != 0);
    glStencilFunc(Compare(s.stencilCompare), s.stencil, s.stencilReadMask);
    glStencilOp(GL_KEEP, GL_KEEP, StencilOp(s.stencilPass));
    glStencilMask(s.stencilWriteMask);
    Switch(GL_POLYGON_OFFSET_FILL, s.offsetFactor != 0 || s.offsetUnits != 0);
    glPolygonOffset(s.offsetFactor, s.offsetUnits);
    state_ = s;
    known_ = true;
  }
  void Mirror(bool mirrored) override {
    if (std::exchange(mirrored_, mirrored) != mirrored) glFrontFace(mirrored ? GL_CCW : GL_CW);
  }
  void UseProgram(GpuId program) override {
    if (program == program_) return;
    program_ = program;
    glUseProgram(program);
  }
  // Sets the program in use, so UseProgram comes first. `count` is in items, not floats, and is
  // not used for Ints, which take the first value alone. GL ignores location -1.
  void SetUniform(const GpuUniform& uniform, const float* v, int count) override {
    GLint at = uniform.location;
    if (uniform.kind == GpuUniform::Matrices) return glUniformMatrix4fv(at, count, GL_FALSE, v);
    if (uniform.kind == GpuUniform::Ints) return glUniform1i(at, GLint(*v));
    switch (uniform.floats) {
      case 1: return glUniform1fv(at, count, v);
      case 2: return glUniform2fv(at, count, v);
      case 3: return glUniform3fv(at, count, v);
      default: return glUniform4fv(at, count, v);
    }
  }
  // `unit` must be below kUploadUnit, the length of `textures_`.
  void UseTexture(int unit, GpuId texture) override {
    if (textures_[unit] == texture) return;
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(kinds_[texture], texture);
    textures_[unit] = texture;
  }
  void UseVertices(GpuId vertices) override {
    if (vertices == vertices_) return;
    vertices_ = vertices;
    glBindVertexArray(vertices);
  }
  // Writes into the vertex array in use, so UseVertices has to come first. The divisor of 1 moves
  // on once per instance instead of once per vertex.
  void UseInstances(GpuId buffer, size_t offset, std::span<const GpuAttribute> layout, int stride) override {
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    Attributes(layout, stride, offset, 1);
  }
  // Sets constant values, which GL uses for locations whose array is not enabled in the vertices
  // in use.
  void UseInstance(int location, std::span<const Vec4> values) override {
    for (const Vec4& value : values) glVertexAttrib4fv(GLuint(location++), &value.x);
  }
  void Draw(Topology topology, bool wide, size_t first, size_t count, int instances) override {
    if (!Paints) return;
    static const GLenum kinds[] = {GL_TRIANGLES, GL_LINES, GL_LINE_STRIP, GL_POINTS};
    // The indices come from the vertex array, so the pointer is an offset in bytes: from index 6
    // on it is 24 when wide, else 12.
    glDrawElementsInstanced(kinds[size_t(topology)], GLsizei(count), wide ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT,
                            reinterpret_cast<const void*>(first * (wide ? 4 : 2)), instances);
  }

  void Read(GpuId target, int x, int y, int width, int height, Color32* pixels) override {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target);
    // GL reads float targets as floats only, so those take the detour below. The screen is asked
    // about first, as it has no entry in `targets_`.
    if (!target || !HoldsFloats(targets_[target].format))
      return glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    std::vector<Color> floats(size_t(width) * size_t(height));
    glReadPixels(x, y, width, height, GL_RGBA, GL_FLOAT, floats.data());
    std::ranges::transform(floats, pixels, ToColor32);
  }
  void Copy(GpuId target, int x, int y, int width, int height, GpuId toTexture) override {
    if (!Paints) return;
    // Not with glCopyTexSubImage2D, which needs an alpha that a window doesn't have.
    Lend(GL_READ_FRAMEBUFFER, toTexture);
    // Lend has made sure that `lent_` exists and holds the texture. The rectangle lands in its
    // lower left corner.
    Transfer(target, x, y, width, height, lent_, GL_COLOR_BUFFER_BIT);
    Lend(GL_READ_FRAMEBUFFER, 0);
  }
  void Resolve(GpuId target, GpuId toTarget, int width, int height, bool depth) override {
    if (Paints)
      Transfer(target, 0, 0, width, height, toTarget, depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : GL_COLOR_BUFFER_BIT);
  }

 private:
  struct Target {
    TextureFormat format{};
    GLuint buffers[2] = {};  // of its own, for colours and depth
  };

  // Binds a target of our own that draws into the texture, or into none any more.
  void Lend(GLenum as, GpuId texture) {
    if (!lent_) glGenFramebuffers(1, &lent_);
    glBindFramebuffer(as, lent_);
    glFramebufferTexture2D(as, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  }
  // Copies without scaling to the lower left corner of `toTarget`, then binds the target in use
  // again.
  void Transfer(GpuId target, int x, int y, int width, int height, GpuId toTarget, GLbitfield what) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, toTarget);
    // The scissor would cut the copy to the rectangle of the last UseTarget.
    glDisable(GL_SCISSOR_TEST);
    // Depth and stencil can only be copied with GL_NEAREST.
    glBlitFramebuffer(x, y, x + width, y + height, 0, 0, width, height, what, GL_NEAREST);
    glEnable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target_);
  }
  // The faces of a cube have consecutive numbers, so 2 is positive Y. A flat texture ignores
  // `face`.
  GLenum Face(GpuId texture, int face) const {
    return kinds_[texture] == GL_TEXTURE_2D ? GL_TEXTURE_2D : GLenum(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face);
  }
  void Bind(GpuId texture) {
    glActiveTexture(GL_TEXTURE0 + kUploadUnit);
    glBindTexture(kinds_[texture], texture);
  }
  static void Attributes(std::span<const GpuAttribute> layout, int stride, size_t offset, GLuint divisor) {
    for (const GpuAttribute& one : layout) {
      // Not an address but an offset into the buffer bound to GL_ARRAY_BUFFER.
      auto* at = reinterpret_cast<const void*>(offset + one.offset);
      if (one.floats) glVertexAttribPointer(one.location, one.floats, GL_FLOAT, GL_FALSE, stride, at);
      else glVertexAttribPointer(one.location, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride, at);
      glEnableVertexAttribArray(one.location);
      if (divisor) glVertexAttribDivisor(one.location, divisor);
    }
  }

  RenderState state_;
  bool known_ = false;
  bool mirrored_ = false, floatTargets_ = false, halfTargets_ = false;
  GLint mostSamples_ = 1, mostAnisotropy_ = 0;
  GpuId target_ = 0, lent_ = 0, program_ = 0, vertices_ = 0, textures_[kUploadUnit] = {};
  std::vector<GLenum> kinds_;  // by texture
  std::vector<Target> targets_;
  Sizes bufferSizes_, textureSizes_, targetSizes_;
};

}  // namespace

std::unique_ptr<Gpu> MakeGles() {
  Device& device = Device::Current();
  for (auto [name, text] :
       {std::pair(GL_RENDERER, &device.graphicsName), {GL_VENDOR, &device.graphicsVendor}, {GL_VERSION, &device.graphicsVersion}})
    if (const GLubyte* value = glGetString(GLenum(name))) *text = reinterpret_cast<const char*>(value);
  return std::make_unique<Gles>();
}

}  // namespace host
