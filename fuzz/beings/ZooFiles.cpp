/*
 * Builds the zoo's content in memory, as pairs of a path and a text. Small helpers write the JSON
 * for meshes, clips and particles, and AllFiles joins their results with texts of its own. The
 * files refer to each other by bare names, without the folder "zoo/", so a renamed file must be
 * renamed in every text that uses it. The edition changes just two things: the height of the hand
 * in the clips and the colour of the smoke.
 */
#include "fuzz/beings/Zoo.h"
#include "host/base/Format.h"

namespace Beings {
namespace {

// So many triangles without an extent: draws tell meshes apart by them.
std::string Triangles(int count) {
  // A triangle has 3 corners of 12 bytes, and base64 turns its 36 bytes into 48 letters without
  // padding. So 11 triangles give 33 corners, 396 bytes and 528 letters. The letter A stands for
  // zero bits, which puts every corner at the origin.
  return Format(R"({{"asset": {{"version": "2.0"}}, "scenes": [{{"nodes": [0]}}], "nodes": [{{"mesh": 0}}],
      "meshes": [{{"primitives": [{{"attributes": {{"POSITION": 0}}}}]}}],
      "accessors": [{{"bufferView": 0, "componentType": 5126, "count": {0}, "type": "VEC3"}}],
      "bufferViews": [{{"buffer": 0, "byteLength": {1}}}],
      "buffers": [{{"byteLength": {1}, "uri": "data:application/octet-stream;base64,{2}"}}]}})",
                3 * count, 36 * count, std::string(size_t(48 * count), 'A'));
}
// Needs two models to exist: "One" refers to One.gltf and, for the distance, OneFar.gltf. What
// `more` holds is put behind the renderer within the same object, so it must begin with a comma or
// be empty.
std::string Mesh(const char* kind, const char* mesh, const std::string& more = "") {
  return Format(R"({{"{0}": {{"Renderer": {{"SharedMesh": "{1}.gltf", "SharedMaterials": ["Paint.mat"],
      "MaterialGroup": {{}}, "LodGroup": {{"Items": [{{"SharedMesh": "{1}Far.gltf"}}]}}}}{2}}}}})",
                kind, mesh, more);
}
// Five frames a clip, in which the hand wanders up. The content's second edition holds it higher.
std::string Clips(int edition) {
  std::string frames;
  // All clips share one row of 15 frames. The hand rises from 1 to 1.7 in edition 0 and from 3 to
  // 3.7 in edition 1, so the two never overlap and a height tells which edition is loaded.
  for (int frame = 0; frame < 15; ++frame)
    frames += Format(R"({0}{{"Position": [0.5, {1}, 0], "Rotation": [0, 0, 0], "Scale": [1, 1, 1]}})", frame ? ", " : "",
                     1 + 2 * edition + frame * 0.05f);
  // Each clip is a window of five frames, starting at 0, 5 and 10. Together they must cover the 15
  // frames made above.
  return R"({"SkeletonAnimationData": {"Clips": [
      {"Name": "idle", "FirstFrameIndex": 0, "TotalFrame": 5, "FPS": 8, "WrapMode": "Loop"},
      {"Name": "run", "FirstFrameIndex": 5, "TotalFrame": 5, "FPS": 8, "WrapMode": "Loop"},
      {"Name": "attack", "FirstFrameIndex": 10, "TotalFrame": 5, "FPS": 8, "WrapMode": "Once"}],
      "ExtraBone": {"BoneNames": ["Hand"], "Frames": [)" +
         frames + "]}}}";
}
// Gives a whole object, which the callers put behind "ParticleSystem". Doubled braces are plain
// ones after formatting, and the numbers in the text refer to the arguments: {2}, the space, comes
// before {1}, the delay.
std::string Particles(bool loop, float stopDelay, const char* space) {
  return Format(R"({{"Main": {{"Duration": 1, "Loop": {0}, "MaxParticles": 20, "SimulationSpace": "{2}",
      "StartLifeTime": {{"Min": {{"Frames": [0.5]}}}}, "StartSpeed": {{"Min": {{"Frames": [1]}}}},
      "StartSizeX": {{"Min": {{"Frames": [1]}}}}}}, "Emission": {{"RateOverTime": {{"Min": {{"Frames": [20]}}}}}}, "Shape": {{}},
      "VelocityOverLifeTime": {{}}, "LimitVelocityOverLifeTime": {{}}, "ColorOverLifeTime": {{}}, "SizeOverLifeTime": {{}},
      "RotationOverLifeTime": {{}}, "TextureSheetAnimation": {{}}, "Custom": {{}}, "StopDelay": {1},
      "Trail": {{"Enabled": true, "Ratio": 1, "MinVertexDistance": 0.1}},
      "Renderer": {{"Material": "Spark.mat", "TrailMaterial": "Spark.mat"}}}})",
                loop ? "true" : "false", stopDelay, space);
}
}  // namespace

Velkin::Resources::ResourcesTest::Files AllFiles(int edition) {
  // It has no braces around it, so that it can be the root of Smoke.prefab as well as part of the
  // child "fine" in Glow.prefab. The edition, 0 or 1, becomes the first part of the start colour.
  const std::string smoke = Format(
      R"("components": {{"ParticleSystem": {{"main": {{"duration": 1, "startLifetime": 0.5, "startSpeed": 0.2, "loop": true, "worldSpace": true,
      "startColor": [{0}, 1, 1, 1]}}, "emission": {{"rateOverTime": 20}}}}, "MeshRenderer": {{}}, "TrailRenderer": {{"time": 0.5}}}})",
      edition);
  // No two models have the same number of triangles: the near ones have 11 to 16 and 21, and each
  // far one has ten fewer than its near one. A new model needs a number of its own. Man, Bearer,
  // Lancer and Mecha share the model One, so by triangles alone they look the same. The fence has
  // three instances, at -4, at its middle and at 4. Absent.prefab, which kEffects names, gets no
  // entry here.
  return {
      {"zoo/Paint.mat", R"({"shader": "figure"})"},
      {"zoo/Spark.mat", R"({"shader": "spark"})"},
      {"zoo/One.gltf", Triangles(11)},
      {"zoo/OneFar.gltf", Triangles(1)},
      {"zoo/Two.gltf", Triangles(12)},
      {"zoo/TwoFar.gltf", Triangles(2)},
      {"zoo/Three.gltf", Triangles(13)},
      {"zoo/ThreeFar.gltf", Triangles(3)},
      {"zoo/Four.gltf", Triangles(14)},
      {"zoo/FourFar.gltf", Triangles(4)},
      {"zoo/Clips.asset", Clips(edition)},
      {"zoo/Lancer.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Mecha.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Five.gltf", Triangles(15)},
      {"zoo/FiveFar.gltf", Triangles(5)},
      {"zoo/Six.gltf", Triangles(16)},
      {"zoo/SixFar.gltf", Triangles(6)},
      {"zoo/Fish.asset", Mesh("SimpleMeshEntityData", "Five")},
      {"zoo/Round.asset", R"({"AnimationClipData": {"FPS": 2, "Length": 2, "Loop": true, "Frames": [
          {"Pos": [2, 0, 0], "Rot": [0, 0, 0]}, {"Pos": [0, 0, 2], "Rot": [0, 0, 0]}, {"Pos": [-2, 0, 0], "Rot": [0, 0, 0]},
          {"Pos": [2, 0, 0], "Rot": [0, 0, 0]}]}})"},
      {"zoo/Lily.asset", Mesh("MeshEntityData", "Six", R"(, "Animation": {"Clips": ["Round.asset"]})")},
      {"zoo/Pond.asset", R"({"FishSchoolData": {"FollowTargets": ["Lily.asset"], "Fishes": [{"Prefab": "Fish.asset", "Count": 10}],
          "InitialSize": [4, 0.2, 4], "SeparationWeight": [0.7, 1.2], "AlignmentWeight": [0.2, 0.5], "FollowWeight": [1.3, 1.7],
          "MoveSpeed": [1.3, 2.1], "Radius": 9}})"},
      {"zoo/Pale.gltf", Triangles(21)},
      {"zoo/Fence.prefab",
       R"({"components": {"ScenePrefabInfo": {"BatchGroups": [{"SharedMesh": "Pale.gltf", "SharedMaterials": ["Paint.mat"],
          "Bounds": {"center": [0, 0, 0], "extents": [4, 0, 0]}, "DisableQualityMask": 4, "Instances": [{"LocalToRoot": [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -4, 0, 0, 1]}, {},
          {"LocalToRoot": [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 4, 0, 0, 1]}]}]}}})"},
      {"zoo/Horse.asset", Mesh("MeshEntityData", "Four", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Torch.asset", Mesh("SimpleMeshEntityData", "Two")},
      {"zoo/Stone.asset", Mesh("SimpleMeshEntityData", "Three")},
      {"zoo/Man.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset")")},
      {"zoo/Bearer.asset", Mesh("MeshEntityData", "One", R"(, "SkeletonAnimation": "Clips.asset", "Attachment": {"Attachments": [
          {"ResName": {"ResType": "Mesh", "ResName": "Torch.asset"}, "BindPointName": "Hand", "LocalPosition": [0, 0.5, 0]},
          {"ResName": {"ResType": "Effect", "ResName": "Smoke.prefab"}, "BindPointName": "Hand"}]})")},
      {"zoo/Smoke.prefab", "{" + smoke + "}"},
      {"zoo/Glow.prefab", R"({"children": [{"name": "fine", )" + smoke + R"(}], "components": {"EffectInfo": {"Duration": 2,
          "ScaleTransform": "fine", "LodLevelCount": 2, "ChildrenConfig": [{"Renderer": "fine", "Lod": 1}]}}})"},
      {"zoo/Sparks.asset", R"({"EffectEntityData": {"Duration": 1.5, "ParticleSystem": )" + Particles(false, 0, "Local") + "}}"},
      {"zoo/Flames.asset", R"({"EffectEntityData": {"Duration": 1.5, "Loop": true, "Children": [0], "ChildrenData": [
          {"ParticleSystem": )" +
                               Particles(true, 1, "World") + "}]}}"},
  };
}

}  // namespace Beings
