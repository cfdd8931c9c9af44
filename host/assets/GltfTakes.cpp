/*
 * Turns each animation of a glTF file into one take, whose tracks name the model's nodes by path.
 * ReadTakes picks the channels that place a node of the model and hands the sampler of each to
 * ReadKeys. A broken sampler throws, so the caller gets all takes or none.
 */
#include "host/assets/Gltf.h"

namespace host::gltf {
namespace {

using Kind = AnimationTrack::Kind;

std::vector<AnimationTrack::Key> ReadKeys(const tinygltf::Model& file, const tinygltf::AnimationSampler& sampler, Kind kind) {
  std::vector<AnimationTrack::Key> keys;
  ForNumbers(file, sampler.input, 1, false, [&](size_t, int, double time) {
    if (time < (keys.empty() ? 0 : keys.back().time)) throw Broken("its keys are out of order");
    keys.emplace_back(float(time), Vec4(0));
  });
  // A spline has a tangent on either side of each value; we go straight from value to value.
  size_t each = sampler.interpolation == "CUBICSPLINE" ? 3 : 1;
  // Mirroring along x negates the x of a position, but the y and z of a quaternion, whose w comes
  // last.
  Vec4 mirror = kind == Kind::Position ? Vec4(-1, 1, 1, 1) : kind == Kind::Quaternion ? Vec4(1, -1, -1, 1) : Vec4(1);
  size_t values = ForNumbers(file, sampler.output, kind == Kind::Quaternion ? 4 : 3, true, [&](size_t i, int c, double value) {
    // In a spline, i = 4 is the middle of the second three and goes to key 1; with one value a
    // key, `each / 2` is 0 and all pass.
    if (i % each == each / 2 && i / each < keys.size()) keys[i / each].value[c] = float(value) * mirror[c];
  });
  if (keys.empty() || values != keys.size() * each) throw Broken("its lists differ in length");
  if (sampler.interpolation != "STEP") return keys;
  // Each jump becomes two keys at one time: A at 0 and B at 1 turn into A at 0, A at 1, B at 1.
  std::vector<AnimationTrack::Key> steps{keys[0]};
  for (size_t i = 1; i < keys.size(); ++i) {
    steps.emplace_back(keys[i].time, keys[i - 1].value);
    steps.push_back(keys[i]);
  }
  return steps;
}

}  // namespace

std::vector<ModelTakes::Take> ReadTakes(const tinygltf::Model& file, const Model& model, const std::vector<int>& nodes) {
  std::vector<ModelTakes::Take> takes;
  for (const tinygltf::Animation& animation : file.animations) {
    ModelTakes::Take& take = takes.emplace_back(ModelTakes::Take{animation.name});
    for (const tinygltf::AnimationChannel& channel : animation.channels) {
      const std::string& what = channel.target_path;
      if (channel.target_node < 0 || (what != "translation" && what != "rotation" && what != "scale")) continue;
      int node = At(nodes, channel.target_node, "node");
      Kind kind = what == "translation" ? Kind::Position : what == "rotation" ? Kind::Quaternion : Kind::Scale;
      // -1 marks a node that its scene doesn't reach.
      if (node >= 0)
        take.tracks.push_back(
            {model.nodes[size_t(node)].path, kind, ReadKeys(file, At(animation.samplers, channel.sampler, "sampler"), kind)});
    }
  }
  return takes;
}

}  // namespace host::gltf
