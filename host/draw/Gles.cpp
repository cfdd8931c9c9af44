#include <GLES3/gl32.h>

#include "host/device/Device.h"
#include "host/draw/Gpu.h"

namespace host {
namespace {

constexpr int kUploadUnit = 15;  // no shader reads it

GLenum Compare(uint8_t value) { return value ? GLenum(GL_NEVER + value - 1) : GL_ALWAYS; }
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
GLenum StencilOp(uint8_t value) {
  static const GLenum ops[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};
  return value < std::size(ops) ? ops[value] : GLenum(GL_KEEP);
}
void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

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

class Gles final : public Gpu {
 public:
  Gles() {
    glEnable(GL_SCISSOR_TEST);
    glFrontFace(GL_CW);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glVertexAttrib4f(3, 1, 1, 1, 1);  // a mesh without colours is white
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
    glBufferData(target, GLsizeiptr(bytes), data, GL_STREAM_DRAW);
  }
  void DropBuffer(GpuId buffer) override { glDeleteBuffers(1, &buffer); }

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
    if (vertices == vertices_) vertices_ = 0;
    glDeleteVertexArrays(1, &vertices);
  }

  GpuId MakeTexture(TextureFormat format, int width, int height, int faces) override {
    GLuint id;
    glGenTextures(1, &id);
    if (id >= kinds_.size()) kinds_.resize(id + 1);
    kinds_[id] = faces == 6 ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    Bind(id);
    auto [inner, outer] = Formats(format);
    for (int face = 0; face < faces; ++face)
      glTexImage2D(Face(id, face), 0, GLint(inner), width, height, 0, outer, GL_UNSIGNED_BYTE, nullptr);
    return id;
  }
  void FillTexture(GpuId texture, TextureFormat format, int face, int x, int y, int width, int height,
                   const void* pixels) override {
    Bind(texture);
    glTexSubImage2D(Face(texture, face), 0, x, y, width, height, Formats(format).second, GL_UNSIGNED_BYTE, pixels);
  }
  void MakeMips(GpuId texture) override {
    Bind(texture);
    glGenerateMipmap(kinds_[texture]);
  }
  void SampleTexture(GpuId texture, Filter filter, Wrap wrap, bool mips) override {
    Bind(texture);
    GLenum kind = kinds_[texture];
    GLint large = filter == Filter::Point ? GL_NEAREST : GL_LINEAR, small = large;
    if (mips)
      small = filter == Filter::Point      ? GL_NEAREST_MIPMAP_NEAREST
              : filter == Filter::Bilinear ? GL_LINEAR_MIPMAP_NEAREST
                                           : GL_LINEAR_MIPMAP_LINEAR;
    GLint edge = wrap == Wrap::Repeat ? GL_REPEAT : wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_MIRRORED_REPEAT;
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, large);
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, small);
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, edge);
  }
  void DropTexture(GpuId texture) override {
    for (GpuId& bound : textures_)
      if (bound == texture) bound = 0;
    glDeleteTextures(1, &texture);
  }

  GpuId MakeTarget(GpuId texture, int width, int height, bool depth) override {
    GLuint id, buffer = 0;
    glGenFramebuffers(1, &id);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, id);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    if (depth) {
      glGenRenderbuffers(1, &buffer);
      glBindRenderbuffer(GL_RENDERBUFFER, buffer);
      glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
      glFramebufferRenderbuffer(GL_READ_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, buffer);
    }
    if (id >= depths_.size()) depths_.resize(id + 1);
    depths_[id] = buffer;
    return id;
  }
  void DropTarget(GpuId target) override {
    glDeleteRenderbuffers(1, &depths_[target]);
    glDeleteFramebuffers(1, &target);
  }

  GpuId MakeProgram(const std::string& vertexText, const std::string& fragmentText, std::span<const std::string> attributes,
                    std::string& error) override {
    GLuint vertex = Compile(GL_VERTEX_SHADER, vertexText, error);
    GLuint fragment = vertex ? Compile(GL_FRAGMENT_SHADER, fragmentText, error) : 0;
    GLuint program = 0;
    if (fragment) {
      program = glCreateProgram();
      glAttachShader(program, vertex);
      glAttachShader(program, fragment);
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
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    return program;
  }
  void DropProgram(GpuId program) override {
    if (program == program_) program_ = 0;
    glDeleteProgram(program);
  }
  int UniformLocation(GpuId program, const std::string& name) override { return glGetUniformLocation(program, name.c_str()); }

  void UseTarget(GpuId target, int x, int y, int width, int height) override {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target);
    glViewport(x, y, width, height);
    glScissor(x, y, width, height);
  }
  void Clear(const Color* color, bool depth) override {
    if (!Paints) return;
    RenderState open = state_;
    open.colorMask = 15, open.zWrite = 1, open.stencilWriteMask = 255;
    UseState(open);
    if (color) glClearColor(color->r, color->g, color->b, color->a);
    glClear((color ? GL_COLOR_BUFFER_BIT : 0u) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
  }

  void UseState(const RenderState& s) override {
    if (known_ && s == state_) return;
    Switch(GL_BLEND, s.srcBlend != 1 || s.dstBlend != 0);
    glBlendFunc(Blend(s.srcBlend), Blend(s.dstBlend));
    Switch(GL_CULL_FACE, s.cull != 0);
    glCullFace(s.cull == 1 ? GL_FRONT : GL_BACK);
    Switch(GL_DEPTH_TEST, s.zTest != 0);
    glDepthFunc(Compare(s.zTest));
    glDepthMask(s.zWrite != 0);
    glColorMask(s.colorMask & 8, s.colorMask & 4, s.colorMask & 2, s.colorMask & 1);
    Switch(GL_STENCIL_TEST, s.stencilCompare != 8 || s.stencilPass != 0);
    glStencilFunc(Compare(s.stencilCompare), s.stencil, s.stencilReadMask);
    glStencilOp(GL_KEEP, GL_KEEP, StencilOp(s.stencilPass));
    glStencilMask(s.stencilWriteMask);
    Switch(GL_POLYGON_OFFSET_FILL, s.offsetFactor != 0 || s.offsetUnits != 0);
    glPolygonOffset(s.offsetFactor, s.offsetUnits);
    state_ = s, known_ = true;
  }
  void UseProgram(GpuId program) override {
    if (program != program_) glUseProgram(program_ = program);
  }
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
  void UseTexture(int unit, GpuId texture) override {
    if (textures_[unit] == texture) return;
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(kinds_[texture], texture);
    textures_[unit] = texture;
  }
  void UseVertices(GpuId vertices) override {
    if (vertices != vertices_) glBindVertexArray(vertices_ = vertices);
  }
  void UseInstances(GpuId buffer, size_t offset, std::span<const GpuAttribute> layout, int stride) override {
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    Attributes(layout, stride, offset, 1);
  }
  void UseInstance(int location, std::span<const Vec4> values) override {
    for (const Vec4& value : values) glVertexAttrib4fv(GLuint(location++), &value.x);
  }
  void Draw(Topology topology, bool wide, size_t first, size_t count, int instances) override {
    if (!Paints) return;
    static const GLenum kinds[] = {GL_TRIANGLES, GL_LINES, GL_LINE_STRIP, GL_POINTS};
    glDrawElementsInstanced(kinds[size_t(topology)], GLsizei(count), wide ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT,
                            reinterpret_cast<const void*>(first * (wide ? 4 : 2)), instances);
  }

  void Read(GpuId target, int x, int y, int width, int height, Color32* pixels) override {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  }
  void Copy(GpuId target, int x, int y, int width, int height, GpuId toTexture) override {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target);
    Bind(toTexture);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, x, y, width, height);
  }

 private:
  static std::pair<GLenum, GLenum> Formats(TextureFormat format) {
    if (format == TextureFormat::R8) return {GL_R8, GL_RED};
    return {GL_RGBA8, GL_RGBA};
  }
  GLenum Face(GpuId texture, int face) const {
    return kinds_[texture] == GL_TEXTURE_2D ? GL_TEXTURE_2D : GLenum(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face);
  }
  void Bind(GpuId texture) {
    glActiveTexture(GL_TEXTURE0 + kUploadUnit);
    glBindTexture(kinds_[texture], texture);
  }
  static void Attributes(std::span<const GpuAttribute> layout, int stride, size_t offset, GLuint divisor) {
    for (const GpuAttribute& one : layout) {
      auto* at = reinterpret_cast<const void*>(offset + one.offset);
      if (one.floats) glVertexAttribPointer(one.location, one.floats, GL_FLOAT, GL_FALSE, stride, at);
      else glVertexAttribPointer(one.location, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride, at);
      glEnableVertexAttribArray(one.location);
      if (divisor) glVertexAttribDivisor(one.location, divisor);
    }
  }

  RenderState state_;
  bool known_ = false;
  GpuId program_ = 0, vertices_ = 0, textures_[kUploadUnit] = {};
  std::vector<GLenum> kinds_;   // by texture
  std::vector<GLuint> depths_;  // by target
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
