#pragma once
// Takes the window's graphics processor's place while it lives, so that a frame costs only the client's own work. Of what is
// drawn it keeps nothing but the number of animated figures. Pictures that were uploaded meanwhile or before are lost: none is
// taken afterwards.
#include <set>

#include "host/draw/RecordingGpu.h"

namespace sample {

class CountingGpu {
  using Id = host::GpuId;

 public:
  ~CountingGpu() {
    gpu_.reset();
    host::Gpu::Use(real_);
  }

  // Instances by mesh, without their shadows, since it was last cleared.
  std::vector<std::pair<Id, int>>& Figures() { return gpu_->figures; }

 private:
  struct Counter : host::RecordingGpu {
    Id MakeProgram(const std::string& vertex, const std::string& fragment, std::span<const std::string> attributes,
                   std::string& error) override {
      const Id made = RecordingGpu::MakeProgram(vertex, fragment, attributes, error);
      if (vertex.find("#define _FrameIndex") != vertex.npos && vertex.find("#define _SHADOW_CASTER") == vertex.npos)
        animating.insert(made);
      return made;
    }
    void UseProgram(Id id) override { animates = animating.contains(id); }
    void UseVertices(Id id) override { mesh = id; }
    void Draw(host::Topology, bool, size_t, size_t, int instances) override {
      if (!animates) return;
      auto known = std::ranges::find(figures, mesh, &std::pair<Id, int>::first);
      (known == figures.end() ? figures.emplace_back(mesh, 0) : *known).second += instances;
    }
    void FillBuffer(Id, host::BufferUse, const void*, size_t) override {}
    void SampleTexture(Id, const host::Sampling&) override {}
    void SetUniform(const host::GpuUniform&, const float*, int) override {}
    void UseTexture(int, Id) override {}
    void UseInstances(Id, size_t, std::span<const host::GpuAttribute>, int) override {}
    void UseInstance(int, std::span<const host::Vec4>) override {}

    std::set<Id> animating;
    std::vector<std::pair<Id, int>> figures;
    bool animates = false;
    Id mesh = 0;
  };

  host::Gpu* real_ = host::Gpu::Current();
  std::unique_ptr<Counter> gpu_ = std::make_unique<Counter>();
};

}  // namespace sample
