/*
 * Times 10,000 sprites drawn through the host's scene and cameras against a hand-written GL
 * program for the same picture, and counts the heap allocations of frames in which 2,000 objects
 * move. Both sides of the first benchmark take places, colours and the tile from the same three
 * functions, and their first pictures are compared before the timing starts. The bare side has a
 * GL context of its own on the host's surface, so the right context has to be made current before
 * either side draws. The window must be open before that second context is made.
 */
#include <EGL/egl.h>
#include <GLES3/gl32.h>

#include <stdexcept>

#include "benchmarks/Bench.h"
#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/SpriteRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/window/Window.h"

using namespace host;

namespace {

// The vertex shader of Bare holds half of this size as 640 and 360, so a new size has to be
// written there too.
constexpr int kWidth = 1280, kHeight = 720, kSprites = 10000;

// Rows of 125, so 80 rows in all. Sprite 126 is in column 1 of row 1, at (18.2, 14.9). The steps
// are smaller than the 16 pixels of a tile, so neighbours overlap and the order of drawing shows
// in the blended picture.
Vec2 PlaceOf(int i) { return {float(i % 125) * 10.2f + 8, float(i / 125) * 8.9f + 6}; }
// The channels wrap at 256: sprite 100 gets red 700 - 512 = 188, green 300 - 256 = 44 and blue
// 100.
Color32 ColorOf(int i) { return {uint8_t(i * 7), uint8_t(i * 3), uint8_t(i), 255}; }

Picture Tile() {
  Picture tile(16, 16, {255, 255, 255, 255});
  // Only two of the four sides get the half-transparent black line, so a tile drawn upside down or
  // mirrored gives another picture.
  for (int i = 0; i < 16; ++i) tile.At(i, 0) = tile.At(0, i) = {0, 0, 0, 128};
  return tile;
}

// The same sprites with nothing but GL, in a context of its own.
class Bare {
 public:
  // Reads the display, context and surface that are current, so the host's must be current at this
  // point. The constructor ends with its own context current.
  Bare() : display_(eglGetCurrentDisplay()), ours_(eglGetCurrentContext()), surface_(eglGetCurrentSurface(EGL_DRAW)) {
    EGLint id = 0, count = 0;
    // The new context takes the very config of the host's, because EGL refuses to bind a context
    // to a surface whose config does not match.
    eglQueryContext(display_, ours_, EGL_CONFIG_ID, &id);
    const EGLint wanted[] = {EGL_CONFIG_ID, id, EGL_NONE}, version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    EGLConfig config;
    eglChooseConfig(display_, wanted, &config, 1, &count);
    // No context to share with is passed, so the texture, buffers and program have to be made
    // again in this one.
    context_ = eglCreateContext(display_, config, EGL_NO_CONTEXT, version);
    // GL calls go to the current context, so this comes before the first of them.
    Use();
    GLuint program = glCreateProgram();
    auto compile = [&](GLenum kind, const char* text) {
      GLuint shader = glCreateShader(kind);
      glShaderSource(shader, 1, &text, nullptr);
      glCompileShader(shader);
      glAttachShader(program, shader);
    };
    // Maps pixels to clip space: x 0 becomes -1, 320 becomes -0.5 and 1280 becomes 1.
    compile(GL_VERTEX_SHADER,
            "#version 300 es\nlayout(location=0) in vec2 position; layout(location=1) in vec4 color;"
            "layout(location=2) in vec2 uv; out vec4 tint; out vec2 at;"
            "void main() { gl_Position = vec4(position / vec2(640.0, 360.0) - 1.0, 0.0, 1.0); tint = color; at = uv; }");
    compile(GL_FRAGMENT_SHADER,
            "#version 300 es\nprecision highp float; uniform sampler2D tile; in vec4 tint; in vec2 at; out vec4 pixel;"
            "void main() { pixel = texture(tile, at) * tint; }");
    glLinkProgram(program);
    glUseProgram(program);
    GLuint texture, buffers[2];
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    Picture tile = Tile();
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 16, 16, 0, GL_RGBA, GL_UNSIGNED_BYTE, tile.pixels.data());
    // The default filter for shrinking reads mipmaps. Only level 0 is uploaded, so with that
    // filter the texture would be incomplete.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glGenBuffers(2, buffers);
    std::vector<uint32_t> indices;
    // Two triangles a sprite over its four corners: sprite 1 gets 4, 5, 6 and 4, 6, 7. The indices
    // never change, so they are uploaded once.
    for (uint32_t i = 0; i < kSprites; ++i)
      for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i * 4 + corner);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    // Stays bound from here on: the attribute pointers below refer to it, and Draw refills
    // whatever is bound as the array buffer.
    glBindBuffer(GL_ARRAY_BUFFER, buffers[1]);
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
    // Normalized, so bytes of 0 to 255 reach the shader as 0 to 1.
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), reinterpret_cast<void*>(offsetof(Corner, color)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), reinterpret_cast<void*>(offsetof(Corner, uv)));
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glClearColor(0, 0, 0, 1);
    for (int i = 0; i < kSprites; ++i) places_.push_back(PlaceOf(i));
    corners_.resize(kSprites * 4);
  }
  void Use() { eglMakeCurrent(display_, surface_, surface_, context_); }
  void UseOurs() { eglMakeCurrent(display_, surface_, surface_, ours_); }

  // Needs Use() first, unless this context is still current from the constructor.
  void Draw() {
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    Corner* corner = corners_.data();
    for (int i = 0; i < kSprites; ++i) {
      Vec2 at = places_[size_t(i)];
      Color32 color = ColorOf(i);
      // The order of the corners fits the indices: sprite 0 at (8, 6) gets (0, -2), (0, 14), (16,
      // 14) and (16, -2).
      for (Vec2 uv : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) *corner++ = {at + (uv - 0.5f) * 16.0f, color, uv};
    }
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners_.size() * sizeof(Corner)), corners_.data(), GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, kSprites * 6, GL_UNSIGNED_INT, nullptr);
    // Waits for the GPU, so that the time covers the drawing and not just the handing over of
    // commands.
    glFinish();
  }

 private:
  // The attribute pointers in the constructor follow this layout, so both must change together.
  struct Corner {
    Vec2 position;
    Color32 color;
    Vec2 uv;
  };
  EGLDisplay display_;
  EGLContext ours_, context_;
  EGLSurface surface_;
  std::vector<Vec2> places_;
  std::vector<Corner> corners_;
};

// The camera sees one unit a pixel.
void MakeSprites() {
  auto* camera = GameObject::Create("camera")->AddComponent<Camera>();
  camera->Orthographic(true);
  // Half the height of the view: 360 gives 720 units for 720 pixels.
  camera->OrthographicSize(kHeight / 2.0f);
  camera->BackgroundColor({0, 0, 0, 1});
  // With the camera over the middle, world (0, 0) falls on the lower left corner, as in the shader
  // of Bare.
  camera->transform()->Position({kWidth / 2.0f, kHeight / 2.0f, -10});
  auto* sprite = new Sprite(new Texture(Tile()), {0, 0, 16, 16}, {0.5f, 0.5f}, 1);
  for (int i = 0; i < kSprites; ++i) {
    auto* shown = GameObject::Create("sprite")->AddComponent<SpriteRenderer>();
    shown->Sprite(sprite);
    shown->Color(ToColor(ColorOf(i)));
    shown->transform()->Position(Vec3(PlaceOf(i), 0));
  }
}

}  // namespace

RATIO("draw 10,000 sprites / bare GL program with the same picture", 1.1) {
  Window::Open({.width = kWidth, .height = kHeight, .offScreen = true});
  MakeSprites();
  Graphics::DrawCameras();
  Picture ours = Graphics::Capture();
  Bare bare;
  bare.Draw();
  Picture theirs = Graphics::Capture();
  // Rounding may differ between the two, so red values up to 2 of 255 apart still pass.
  for (size_t i = 0; i < ours.pixels.size(); ++i)
    if (std::abs(ours.pixels[i].r - theirs.pixels[i].r) > 2) throw std::runtime_error("the pictures differ");
  // Each side makes its own context current first, so it does not matter which one ran before.
  bench.Ours([&] {
    bare.UseOurs();
    Graphics::DrawCameras();
    glFinish();
  });
  bench.Theirs([&] {
    bare.Use();
    bare.Draw();
  });
  // Whichever side ran last, the host's context has to be current again before its scene and
  // window are taken down.
  bare.UseOurs();
  Scene::UnloadAll();
  Window::Close();
}

FACT("frame with 1,000 meshes and 1,000 sprites that all move, heap allocations") {
  Window::Open({.width = kWidth, .height = kHeight, .offScreen = true});
  auto* camera = GameObject::Create("camera")->AddComponent<Camera>();
  camera->transform()->Position({0, 0, -50});
  auto* mesh = new Mesh;
  mesh->Vertices(std::array{Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(1, 0, 0)});
  mesh->Triangles(std::array{0, 1, 2});
  auto* material = new Material("lit");
  auto* sprite = new Sprite(new Texture(Tile()));
  std::vector<Transform*> all;
  for (int i = 0; i < 2000; ++i) {
    GameObject* object = GameObject::Create("thing");
    // Odd numbers become sprites and even ones meshes, 1,000 of each.
    if (i % 2) {
      object->AddComponent<SpriteRenderer>()->Sprite(sprite);
    } else {
      object->AddComponent<MeshFilter>()->SharedMesh(mesh);
      object->AddComponent<MeshRenderer>()->SharedMaterial(material);
    }
    all.push_back(object->transform());
  }
  auto frame = [&] {
    for (size_t i = 0; i < all.size(); ++i) {
      // The index shifts the phase, so the objects do not move in step. Each coordinate stays
      // within 20 of the origin, which is 30 to 70 units from the camera along z.
      float angle = float(Clock::Time()) + float(i);
      all[i]->LocalPosition({std::sin(angle) * 20, std::cos(angle * 1.3f) * 20, std::sin(angle * 1.7f) * 20});
    }
    Loop::Frame();
  };
  // Thirty frames go by uncounted, so what is allocated only at the start stays out of the count.
  for (int i = 0; i < 30; ++i) frame();
  int64_t count = bench::AllocationsOf([&] {
    for (int i = 0; i < 30; ++i) frame();
  });
  Scene::UnloadAll();
  Window::Close();
  // The division drops the rest: 100 allocations read "3 a frame (100 in 30)", which is why the
  // total is given as well.
  return std::to_string(count / 30) + " a frame (" + std::to_string(count) + " in 30)";
}
