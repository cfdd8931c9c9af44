/*
 * Stands in for a device by bookkeeping: calls that choose a program, textures or instances leave
 * their state behind, and Draw turns it into one record. Instance data are decoded from the stored
 * buffer contents, by a layout that MakeProgram reads out of the vertex shader's #define lines.
 */
#include "host/draw/RecordingGpu.h"

#include <cstring>
#include <sstream>

#include "host/draw/ShaderVariant.h"

namespace host {

// Contents are kept as floats, rounded up: 10 bytes take 3. Filling again may move them, so
// instances must be chosen after the fill.
void RecordingGpu::FillBuffer(GpuId buffer, BufferUse, const void* data, size_t bytes) {
  auto& content = buffers_[buffer];
  content.resize((bytes + 3) / 4);
  if (bytes) std::memcpy(content.data(), data, bytes);
  ++filled;
}

// Only lines of the form "#define NAME VALUE" count, and a value of 1 makes the name a keyword.
// "instance2.zw" starts at float 2 * 4 + 2 = 10 and is 12 - 10 = 2 floats long; the slot is read
// as a single digit.
GpuId RecordingGpu::MakeProgram(const std::string& vertex, const std::string& fragment, std::span<const std::string>,
                                std::string&) {
  Program& program = programs_[++last_];
  program.text = vertex + fragment;
  std::istringstream lines(vertex);
  for (std::string line, word, name, value; std::getline(lines, line);) {
    if (!(std::istringstream(line) >> word >> name >> value) || word != "#define") continue;
    if (value == "1") program.keywords.push_back(name);
    // "instance2.zw"
    if (value.starts_with("instance"))
      program.values.push_back({name, size_t(value[8] - '0') * 4 + std::string_view("xyzw").find(value[10]), value.size() - 10});
  }
  return last_;
}

// Each successful request gives a new location, even for the same name. Values are stored by name,
// so such locations still meet.
int RecordingGpu::UniformLocation(GpuId program, const std::string& name) {
  if (programs_[program].text.find(name) == std::string::npos) return -1;
  uniforms_.push_back(name);
  return int(uniforms_.size()) - 1;
}

// The value goes to the program in use, so UseProgram has to come first.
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
// The values are copied because the caller's may be gone by the time of Draw.
void RecordingGpu::UseInstance(int, std::span<const Vec4> values) {
  single_.assign(&values.data()->x, &values.data()->x + values.size() * 4);
  instances_ = single_;
  stride_ = single_.size();
}

void RecordingGpu::Draw(Topology topology, bool, size_t first, size_t count, int instances) {
  DrawCall& draw = draws.emplace_back(now_);
  draw.topology = topology;
  draw.first = first;
  draw.count = count;
  draw.instances = instances;
  draw.uniforms = values_[now_.program];
  const Program& program = programs_[now_.program];
  draw.keywords = program.keywords;
  // Stops where the data hold no further whole instance, and at once where none were given.
  for (size_t i = 0; i < size_t(instances) && (i + 1) * stride_ <= instances_.size() && stride_; ++i) {
    const float* instance = &instances_[i * stride_];
    Mat4 rows(1);
    std::memcpy(&rows[0].x, instance, kWorldRows * sizeof(Vec4));
    draw.worlds.push_back(glm::transpose(rows));
    for (const Program::Value& value : program.values)
      std::memcpy(&draw.instanceValues[value.name].emplace_back(0).x, instance + kWorldRows * 4 + value.at,
                  value.floats * sizeof(float));
  }
  // Instances hold for one draw; the next has to name its own.
  instances_ = {};
}

}  // namespace host
