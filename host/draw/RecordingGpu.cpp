#include "host/draw/RecordingGpu.h"

#include <cstring>

namespace host {

void RecordingGpu::FillBuffer(GpuId buffer, BufferUse, const void* data, size_t bytes) {
  auto& content = buffers_[buffer];
  content.resize((bytes + 3) / 4);
  if (bytes) std::memcpy(content.data(), data, bytes);
  ++filled;
}

GpuId RecordingGpu::MakeProgram(const std::string& vertex, const std::string& fragment, std::span<const std::string>,
                                std::string&) {
  programs_[++last_] = vertex + fragment;
  return last_;
}

int RecordingGpu::UniformLocation(GpuId program, const std::string& name) {
  if (programs_[program].find(name) == std::string::npos) return -1;
  uniforms_.push_back(name);
  return int(uniforms_.size()) - 1;
}

void RecordingGpu::SetUniform(const GpuUniform& uniform, const float* values, int count) {
  values_[now_.program][uniforms_.at(size_t(uniform.location))].assign(values, values + uniform.floats * count);
}

void RecordingGpu::UseTexture(int unit, GpuId texture) {
  if (now_.textures.size() <= size_t(unit)) now_.textures.resize(size_t(unit) + 1);
  now_.textures[size_t(unit)] = texture;
}

void RecordingGpu::UseInstances(GpuId buffer, size_t offset, std::span<const GpuAttribute>, int stride) {
  instances_ = std::span<const float>(buffers_.at(buffer)).subspan(offset / 4);
  stride_ = size_t(stride) / 4;
}
void RecordingGpu::UseInstance(int, std::span<const Vec4> values) {
  single_.assign(&values.data()->x, &values.data()->x + values.size() * 4);
  instances_ = single_;
  stride_ = single_.size();
}

void RecordingGpu::Draw(Topology topology, bool, size_t first, size_t count, int instances) {
  DrawCall& draw = draws.emplace_back(now_);
  draw.topology = topology, draw.first = first, draw.count = count, draw.instances = instances;
  draw.uniforms = values_[now_.program];
  size_t floats = std::min(instances_.size(), stride_ * size_t(instances));
  draw.instanceData.assign(instances_.begin(), instances_.begin() + std::ptrdiff_t(floats));
  instances_ = {};
}

}  // namespace host
