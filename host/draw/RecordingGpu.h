/*
 * Hands out numbers in place of device objects and keeps just what is needed to describe a draw:
 * buffer contents, shader text, uniform values and the current choices. These choices gather in
 * one running record, which stays from draw to draw and is copied into the public list by Draw.
 * Calls that would fill, read or copy pictures do nothing.
 */
#pragma once
#include <map>
#include <vector>

#include "host/draw/Gpu.h"

namespace host {

// Draws nothing and notes what would be drawn: for tests that look at the order and number of draws.
class RecordingGpu : public Gpu {
 public:
  // A copy taken at the moment of the draw, so later changes of state or uniforms don't reach it.
  struct DrawCall {
    GpuId target, program, vertices;
    Topology topology;
    size_t first, count;
    // As asked for; worlds holds fewer where the instance data ran short.
    int instances;
    RenderState state;
    std::map<std::string, std::vector<float>> uniforms;       // by name
    // 0 for a unit that was skipped.
    std::vector<GpuId> textures;                              // by unit
    std::vector<Mat4> worlds;                                 // of each instance
    std::map<std::string, std::vector<Vec4>> instanceValues;  // by name, of each instance; a float is x
    std::vector<std::string> keywords;                        // that its shader was compiled with
  };
  std::vector<DrawCall> draws;
  // Counts calls, so filling one buffer twice adds 2.
  int filled = 0, clears = 0;           // buffers filled, targets cleared
  bool plainFormats = false;            // plays a device that draws into Rgba8 alone
  std::map<GpuId, Sampling> samplings;  // by texture

  // In use while it lives.
  RecordingGpu() { Use(this); }
  // Leaves no device in use, even if another was in use before this one.
  ~RecordingGpu() override { Use(nullptr); }

  GpuId MakeBuffer() override { return ++last_; }
  void FillBuffer(GpuId buffer, BufferUse use, const void* data, size_t bytes) override;
  // Instances chosen from this buffer are a view into it, so it must not be dropped before their
  // draw.
  void DropBuffer(GpuId buffer) override { buffers_.erase(buffer); }
  GpuId MakeVertices(GpuId, GpuId, std::span<const GpuAttribute>, int) override { return ++last_; }
  void DropVertices(GpuId) override {}
  // Depth formats stay allowed when plainFormats is set.
  bool CanDrawInto(TextureFormat format) override { return !plainFormats || format == TextureFormat::Rgba8 || HoldsDepth(format); }
  GpuId MakeTexture(TextureFormat, int, int, int) override { return ++last_; }
  void FillTexture(GpuId, TextureFormat, int, int, int, int, int, const void*) override {}
  void EmptyTexture(GpuId) override {}
  void MakeMips(GpuId) override {}
  void SampleTexture(GpuId texture, const Sampling& sampling) override { samplings[texture] = sampling; }
  void DropTexture(GpuId) override {}
  GpuId MakeTarget(GpuId, TextureFormat, int, int, bool, int) override { return ++last_; }
  void DropTarget(GpuId) override {}
  GpuId MakeProgram(const std::string& vertex, const std::string& fragment, std::span<const std::string>, std::string&) override;
  void DropProgram(GpuId) override {}
  int UniformLocation(GpuId program, const std::string& name) override;
  void UseTarget(GpuId target, int, int, int, int) override { now_.target = target; }
  void Clear(const Color*, bool) override { ++clears; }
  void UseState(const RenderState& state) override { now_.state = state; }
  void Mirror(bool) override {}
  void UseProgram(GpuId program) override { now_.program = program; }
  void SetUniform(const GpuUniform& uniform, const float* values, int count) override;
  void UseTexture(int unit, GpuId texture) override;
  void UseVertices(GpuId vertices) override { now_.vertices = vertices; }
  void UseInstances(GpuId buffer, size_t offset, std::span<const GpuAttribute> layout, int stride) override;
  void UseInstance(int location, std::span<const Vec4> values) override;
  void Draw(Topology topology, bool wide, size_t first, size_t count, int instances) override;
  // The caller's pixels stay as they were.
  void Read(GpuId, int, int, int, int, Color32*) override {}
  void Copy(GpuId, int, int, int, int, GpuId) override {}
  void Resolve(GpuId, GpuId, int, int, bool) override {}

 private:
  // One counter for all kinds of objects, raised before use: ids start at 1, and no two objects
  // share one.
  GpuId last_ = 0;
  // Only the choices made by the Use calls are kept up here; Draw fills in the rest on its copy.
  DrawCall now_{};
  std::map<GpuId, std::vector<float>> buffers_;
  struct Program {
    struct Value {
      std::string name;
      // Both in floats; the place counts from the end of the world rows.
      size_t at, floats;
    };
    std::string text;
    std::vector<std::string> keywords;
    std::vector<Value> values;
  };
  std::map<GpuId, Program> programs_;
  // By program, then by name: a program keeps its values while others are in use.
  std::map<GpuId, std::map<std::string, std::vector<float>>> values_;
  // Shared by all programs, so a location alone leads to the name.
  std::vector<std::string> uniforms_;  // by location
  std::vector<float> single_;
  // A view into a buffer or into single_, whichever was chosen last; Draw empties it.
  std::span<const float> instances_;
  size_t stride_ = 0;
};

}  // namespace host
