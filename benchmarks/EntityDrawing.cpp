/*
 * Compares drawing, culling and particle meshing of entities with plain code that does the same
 * work. Crowd and Fires fill an EntityWorld with units or particle systems and let three frames
 * pass, after which a benchmark runs whole frames or just the systems it is about. Bare draws the
 * crowd with nothing but GL, from the same corners, bones and skinning code. It shares the surface
 * with the host but not the context, so each side switches context before it draws.
 */
#include <EGL/egl.h>
#include <GLES3/gl32.h>

#include "benchmarks/Bench.h"
#include "benchmarks/EntityWorld.h"
#include "ecs/particles/BlobParticleSystem.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/DynamicMesh.h"
#include "host/base/Format.h"
#include "host/draw/Graphics.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/window/Window.h"

using namespace ECS;
using host::entities::Jobs;

namespace {

// Fills the same area for any count: 64 columns from -31.5 to 31.5 and rows from -16 up to about
// 16. With 2,048 the rows are 1 apart, with 20,000 they are 0.1024 apart, and with 200 there are
// four rows 10.24 apart.
Vec3 PlaceOf(int i, int count) { return {float(i % 64) - 31.5f, float(i / 64) * 2048 / float(count) - 16, 36}; }

// Units of 60 triangles that play a loop of 30 frames.
struct Crowd : bench::EntityWorld {
  // Runs before the destructor of EntityWorld, so mesh and material go while the world still
  // exists.
  ~Crowd() {
    host::DestroyNow(mesh);
    host::DestroyNow(material);
  }

  // Adds to the units already there and spreads the new ones evenly over that many render values:
  // 20,000 units in 10 values make 2,000 each.
  void Add(int count, int values) {
    auto clips = std::make_shared<BlobSkeletonAnimation>(BlobSkeletonAnimation{{{"run", 0, 30, 30, 0, EWrapMode::Loop}}});
    CAnimationState state{.AimationClips = clips};
    state.Play(0, 0, 0, 1, ELoopType::None, -1);
    std::vector<CMeshRenderer> renderers;
    // Mesh and material are the same for all, but each renderer gets a material array of its own,
    // which makes it a separate value.
    while (std::ssize(renderers) < values)
      renderers.push_back(CMeshRenderer::Create(mesh, std::make_shared<MaterialArray::element_type>(1, material), 0));
    for (int i = 0; i < count; ++i) {
      Entity unit = Body(PlaceOf(i, count), state, CVisible{true}, CColor{}, CCullingState{}, CBounds{{}, 2});
      entities.AddSharedComponentData(unit, renderers[i % values]);
      units.push_back(unit);
    }
    // The first frames do the work of setting up, so it stays out of the measurements.
    Frames(3);
  }
  // Advances the clock and runs presentation alone, leaving out the simulation that Frames would
  // also run.
  void Present() {
    NextFrame();
    presentation.Update();
  }

  host::Mesh* mesh = new host::Mesh;
  host::Material* material = new host::Material;
  System& presentation = Named("PresentationSystemGroup");
  std::vector<Entity> units;
};

// Both sides use this text, each with its own declarations in front. A row of _Bones is the pose
// of one frame, held as the three rows of a 3x4 matrix. Frame 4.25 mixes three quarters of row 4
// with one quarter of row 5, so the texture needs one row beyond the last whole frame.
constexpr char kSkinning[] = R"(
uniform highp sampler2D _Bones;
in float _FrameIndex;
in vec4 _Color;
out vec4 tint;
mat3x4 Bone(int row) { return mat3x4(texelFetch(_Bones, ivec2(0, row), 0), texelFetch(_Bones, ivec2(1, row), 0), texelFetch(_Bones, ivec2(2, row), 0)); }
void main() {
  mat3x4 pose = Bone(int(_FrameIndex)) * (1.0 - fract(_FrameIndex)) + Bone(int(_FrameIndex) + 1) * fract(_FrameIndex);
  gl_Position = _ViewProjection * _World * vec4(vec4(position, 1.0) * pose, 1.0);
  tint = _Color;
}
)";

// The same units with nothing but GL, in a context of its own.
class Bare {
 public:
  // The host's context must be current when this is called, and the new one is current when it
  // returns.
  Bare(const std::vector<Vec3>& corners, const std::vector<Vec4>& bones, const Mat4& viewProjection)
      : corners_(int(corners.size())) {
    EGLint id = 0, count = 0;
    // A context can be bound to the host's surface only if their configs match, so the same one is
    // looked up by its ID.
    eglQueryContext(display_, ours_, EGL_CONFIG_ID, &id);
    const EGLint wanted[] = {EGL_CONFIG_ID, id, EGL_NONE}, version[] = {EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    EGLConfig config;
    eglChooseConfig(display_, wanted, &config, 1, &count);
    context_ = eglCreateContext(display_, config, EGL_NO_CONTEXT, version);
    Use(true);
    GLuint program = glCreateProgram(), texture, buffers[2];
    auto compile = [&](GLenum kind, const std::string& text) {
      GLuint shader = glCreateShader(kind);
      const char* source = text.c_str();
      glShaderSource(shader, 1, &source, nullptr);
      glCompileShader(shader);
      glAttachShader(program, shader);
    };
    compile(GL_VERTEX_SHADER,
            std::string("#version 300 es\nuniform mat4 _ViewProjection; in vec3 position; in mat4 _World;") + kSkinning);
    compile(GL_FRAGMENT_SHADER,
            "#version 300 es\nprecision highp float; in vec4 tint; out vec4 pixel; void main() { pixel = tint; }");
    // Locations take effect at linking, so they are bound before it. A mat4 fills four of them:
    // _World has 1 to 4, and _Color follows at 5.
    for (auto [place, name] : {std::pair{0, "position"}, {1, "_World"}, {5, "_Color"}, {6, "_FrameIndex"}})
      glBindAttribLocation(program, place, name);
    glLinkProgram(program);
    glUseProgram(program);
    // Set once, since the camera does not move. GLM stores columns first, as GL expects, so
    // nothing is transposed.
    glUniformMatrix4fv(glGetUniformLocation(program, "_ViewProjection"), 1, GL_FALSE, &viewProjection[0].x);
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    // Three texels a row, one row a frame: 93 vectors make 31 rows.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, 3, int(bones.size()) / 3, 0, GL_RGBA, GL_FLOAT, bones.data());
    // ES 3.0 does not filter 32-bit float textures, so anything but nearest would leave this one
    // incomplete. The shader mixes the frames itself.
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(Vec3)), corners.data(), GL_STATIC_DRAW);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 0, nullptr);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[1]);
    // One step per unit instead of per corner. Each slot is a Vec4 further on, so _FrameIndex at 6
    // starts at byte 80, behind 64 of matrix and 16 of colour, and is a single float.
    for (GLuint i = 1; i < 7; ++i) {
      glEnableVertexAttribArray(i);
      glVertexAttribDivisor(i, 1);
      glVertexAttribPointer(i, i < 6 ? 4 : 1, GL_FLOAT, GL_FALSE, sizeof(Unit), reinterpret_cast<void*>((i - 1) * sizeof(Vec4)));
    }
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    // Corners run (0, 0), (0, 1), (1, 0), which is clockwise with y up. GL takes the other way
    // round as the front by default and would cull them.
    glFrontFace(GL_CW);
    for (int i = 0; i < 2048; ++i) units_.push_back({glm::translate(Mat4(1), PlaceOf(i, 2048))});
  }
  void Use(bool bare) { eglMakeCurrent(display_, surface_, surface_, bare ? context_ : ours_); }

  void Draw() {
    // Goes from 28 back to 0, so the row after the current one always exists.
    for (Unit& unit : units_) unit.frame = std::fmod(unit.frame + 1, 29.0f);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    // The buffer of units was the last one bound in the constructor, so this refills it and leaves
    // the corners alone.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(units_.size() * sizeof(Unit)), units_.data(), GL_STREAM_DRAW);
    glDrawArraysInstanced(GL_TRIANGLES, 0, corners_, int(units_.size()));
  }

 private:
  // The attribute pointers count in steps of a Vec4 from the start, so the order of the fields
  // matters.
  struct Unit {
    Mat4 world;
    Vec4 color{1};
    float frame = 0;
  };
  // These initializers run before the constructor's body switches contexts, so they still see the
  // host's.
  EGLDisplay display_ = eglGetCurrentDisplay();
  EGLContext ours_ = eglGetCurrentContext(), context_;
  EGLSurface surface_ = eglGetCurrentSurface(EGL_DRAW);
  int corners_;
  std::vector<Unit> units_;
};

// 200 systems in four materials, each with 128 billboards that fade and grow.
struct Fires : bench::EntityWorld {
  Fires() {
    // A life of 1e6 means that no particle dies while this runs, and the one burst of 128 at the
    // start fills MaxParticles. The work therefore stays the same from frame to frame.
    data->Main = {.Duration = 1e9,
                  .StartLifeTime = {{{1e6}}},
                  .StartSpeed = {{{0.001f}}},
                  .StartSizeX = {{{1}}},
                  .StartColor = {{{Vec4(1)}}},
                  .SimulationSpeed = 1,
                  .MaxParticles = 128};
    data->Emission.Bursts = {{0, {{{128}}}}};
    data->ColorOverLifeTime = {true, {{{Vec4(1), Vec4(0)}}}};
    data->SizeOverLifeTime = {true, false, {{{1, 2}}, {}, ParticleCurveMode::Curve}};
    for (int i = 0; i < 200; ++i) {
      Entity fire = Body(PlaceOf(i, 200), CParticleSystem::Create(data, {}, 1), CBounds{}, CCullingState{}, CDynamicBatch{});
      entities.AddComponent<ParticleElement>(fire);
      entities.AddComponent<ParticleVertex>(fire);
      entities.AddComponent<ParticleIndex>(fire);
      // The second argument runs from 0 to 3, which gives four shared values of 50 systems each.
      entities.AddSharedComponentData(fire, CDynamicMeshRenderer::Create(material, i % 4));
    }
    Frames(3);
  }
  ~Fires() { host::DestroyNow(material); }

  std::shared_ptr<BlobParticleSystem> data = std::make_shared<BlobParticleSystem>();
  host::Material* material = new host::Material;
};

}  // namespace

RATIO("entities: a frame of 2,048 animated units / bare GL program", 1.15) {
  // The block below ends before the window closes, so the crowd and its mesh are destroyed while
  // the window is still open.
  host::Window::Open({.width = 1280, .height = 720, .offScreen = true});
  {
    std::vector<Vec3> corners;
    std::vector<int> indices;
    std::vector<Vec4> bones;
    // 60 triangles in 6 columns and 10 rows. Corner 20 belongs to triangle 6, the first of row 1,
    // and lands at (1, 1) * 0.08.
    for (int i = 0; i < 180; ++i) {
      corners.push_back(Vec3(i / 3 % 6 + (i % 3 == 2), i / 18 + (i % 3 == 1), 0) * 0.08f);
      indices.push_back(i);
    }
    // Each pose is the identity moved along x by 0.01 a frame, up to 0.3 in the last. There are 31
    // for a loop of 30 frames because the shader also reads the next row.
    for (int i = 0; i < 31; ++i) bones.insert(bones.end(), {Vec4(1, 0, 0, float(i) * 0.01f), Vec4(0, 1, 0, 0), Vec4(0, 0, 1, 0)});
    host::Shader* shader = host::Shader::Add(
        "baked", std::string("_Bones white\n#vertex") + kSkinning + "#fragment\nin vec4 tint;\nvoid main() { pixel = tint; }\n");
    auto* texture = new host::Texture(3, 31, host::TextureFormat::RgbaFloat);
    texture->SetFloats(bones);
    Crowd crowd;
    crowd.mesh->Vertices(corners);
    crowd.mesh->Triangles(indices);
    crowd.material->Shader(shader);
    crowd.material->SetTexture("_Bones", texture);
    // One render value for all units, to match the single instanced call of Bare.
    crowd.Add(2048, 1);
    Bare bare(corners, bones, crowd.camera->Projection() * crowd.camera->View());
    // The host's side steps the whole world and then draws, and glFinish makes both sides wait for
    // the GPU.
    bench.Ours([&] {
      bare.Use(false);
      crowd.Frames(1);
      host::Graphics::DrawCameras();
      glFinish();
    });
    bench.Theirs([&] {
      bare.Use(true);
      bare.Draw();
      glFinish();
    });
    // The host's context has to be back before its texture and shader are destroyed.
    bare.Use(false);
    host::DestroyNow(texture);
    host::DestroyNow(shader);
  }
  host::Window::Close();
}

RATIO("entities: cull, step and stage 20,000 units on one thread / one plain loop", 1.5) {
  Crowd crowd;
  crowd.Add(20'000, 10);
  // The loop it is held against has one thread. The destructor of the world restores the count.
  Jobs::ThreadCount(1);
  struct Unit {
    Mat4 world;
    CBounds bounds{{}, 2};
    Vec4 color{1};
    float frame = 0, previous = -1, transition = 1, speed = 1, last = 29;
  };
  struct Staged {
    Mat4 world;
    Vec4 color, effectColor, effectParam, textureST;
    float frame, previous, transition;
  };
  std::vector<Unit> units;
  for (int i = 0; i < 20'000; ++i) units.push_back({glm::translate(Mat4(1), PlaceOf(i, 20'000))});
  // Room for every unit, so the loop below cannot run past the end even if it culls none.
  std::vector<Staged> staged(units.size());
  // Worked out once for the loop, since the camera stands still.
  auto planes = Math::CalcFrustumPlanes(*crowd.camera);
  bench.Ours([&] { crowd.Present(); });
  bench.Theirs([&] {
    Staged* next = staged.data();
    for (Unit& unit : units) {
      // Frame 29 steps to 30, which is past the last, and becomes 1.
      if ((unit.frame += unit.speed) > unit.last) unit.frame -= unit.last;
      // The centre is moved by the world matrix and the radius grows with the length of its z
      // axis. Only units that pass are written, packed from the front.
      if (Math::InFrustum(planes, unit.world * Vec4(unit.bounds.Center, 1), unit.bounds.Radius * glm::length(Vec3(unit.world[2]))))
        *next++ = {unit.world, unit.color, {}, {}, {1, 1, 0, 0}, unit.frame, unit.previous, unit.transition};
    }
    bench::Keep(staged);
  });
}

FACT("entities: cull, step and stage 20,000 units, heap allocations") {
  Crowd crowd;
  crowd.Add(20'000, 10);
  return ToText(bench::AllocationsOf([&] { crowd.Present(); }));
}

RATIO("entities: stage 20,000 units in 100 render values / in 10", 2) {
  Crowd crowd;
  crowd.Add(20'000, 100);
  // Takes the first 20,000 out and leaves the list empty, so the next Add collects only its own
  // units.
  std::vector<Entity> many = std::exchange(crowd.units, {});
  crowd.Add(20'000, 10);
  System& renderer = crowd.Named("SRenderer");
  auto stage = [&](const std::vector<Entity>& shown, const std::vector<Entity>& hidden) {
    // The first hidden unit tells the state of both groups, which always change places together.
    // Further passes of the same side skip this.
    if (!crowd.entities.HasComponent<Disabled>(hidden[0])) {
      crowd.entities.RemoveComponent<Disabled>(shown);
      crowd.entities.AddComponent<Disabled>(hidden);
    }
    // With 200 rounds the switch above weighs little. Each needs its own NextFrame, so that what
    // was staged before does not pile up.
    for (int i = 0; i < 200; ++i) {
      crowd.NextFrame();
      renderer.Update();
    }
  };
  bench.Ours([&] { stage(many, crowd.units); });
  bench.Theirs([&] { stage(crowd.units, many); });
}

RATIO("entities: 200 systems of 128 particles to meshes on one thread / plain loop", 1.5) {
  Fires fires;
  Jobs::ThreadCount(1);
  struct Particle {
    Vec3 position{0}, velocity{0, 0, 0.001f};
    Quat rotation = kNoRotation;
    Vec4 color{1};
    float size = 1, age = 0, life = 1e6;
  };
  // 25,600 particles, as many as the 200 systems hold together.
  std::vector<Particle> particles(200 * 128);
  std::vector<ParticleVertex> vertices(4 * particles.size());
  std::vector<uint16_t> indices(6 * particles.size());
  const BlobParticleSystem& data = *fires.data;
  LocalToWorld emitter{glm::translate(Mat4(1), PlaceOf(0, 200))};
  Vec3 toCamera = Math::Back();
  bench::Keep(emitter);
  bench::Keep(toCamera);
  bench.Ours([&] { fires.Frames(1); });
  bench.Theirs([&] {
    for (size_t i = 0; i < particles.size(); ++i) {
      Particle& p = particles[i];
      // The curves are read at the share of life that has passed, between 0 and 1. Half the size
      // is enough, as the corners are laid out from the middle.
      float t = (p.age += 1 / 30.0f) / p.life, half = p.size * data.SizeOverLifeTime.SizeX.Min.Evaluate(t) / 2;
      p.position += p.velocity / 30.0f;
      Vec4 color = p.color * data.ColorOverLifeTime.Color.Min.Evaluate(t);
      // The billboard turns about the particle's own up axis to face the camera. The length is
      // already in right, so the second cross product gives up the same length without another
      // normalize.
      Vec3 right = glm::normalize(glm::cross(p.rotation * Math::Up(), toCamera)) * half, up = glm::cross(toCamera, right);
      // The bits of c choose the corner: 0 is upper left with uv (0, 1), 1 lower left (0, 0), 2
      // upper right (1, 1) and 3 lower right (1, 0).
      for (int c = 0; c < 4; ++c)
        vertices[4 * i + c] = {
            emitter.TransformPoint(p.position + (c & 2 ? right : -right) + (c & 1 ? -up : up)), color, {c / 2, 1 - c % 2}, {}};
      // Two triangles over those corners: particle 1 gets 4, 5, 6 and 5, 7, 6.
      for (int k = 0; int corner : {0, 1, 2, 1, 3, 2}) indices[6 * i + k++] = uint16_t(4 * i + corner);
    }
    bench::Keep(vertices);
    bench::Keep(indices);
  });
}

RATIO("entities: 200 systems of 128 particles to meshes on 8 threads / on one", 0.25) {
  Fires fires;
  // Both sides run the same fires, so each sets its thread count anew.
  bench.Ours([&] {
    Jobs::ThreadCount(8);
    fires.Frames(1);
  });
  bench.Theirs([&] {
    Jobs::ThreadCount(1);
    fires.Frames(1);
  });
}
