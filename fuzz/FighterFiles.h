/*
 * Builds the asset files, as pairs of name and text, from which fighters, weapons, skins, effects,
 * scenes, acts and one cut-scene are loaded. FighterFiles starts from the figures of FigureFiles
 * and adds the rest, filling in kActs and kCut as it goes. The order counts: figures get their
 * parts before giants are copied from them and before weapons come, and the culling mode is
 * written last, into whatever animators are there by then. Marks and sorting orders in the files
 * let Fighters.cpp tell one look from another.
 */
#pragma once
// What fighters are made of, wear and play.
#include "host/base/Format.h"
#include "host/base/Strings.h"
#include "scene/FigureFiles.h"

// Arena::Play opens the first, and so does the event that changes the scene; Arena::ChangeScene
// draws either.
inline constexpr const char* kScenes[] = {"Stage.prefab", "Hall.prefab"};

// What is played on one of them, at another.
inline constexpr std::pair<const char*, const char*> kActs[] = {
    {"Attack", R"({"EntityActTurnDegree": {"degree": 90}}, {"EntityActTurnToTarget": {"continuous": true}},
                  {"EntityActAnimation": {"animationName": "attack"}})"},
    {"Fire", R"({"EntityActActorEffect": {"effectName": "Fire.prefab", "attachToActor": true, "bindPoint": "Hand"}},
                {"EntityActEquipEffect": {"effectName": "Ice.prefab", "solt": "RHand", "isRepeat": true, "repeatInterval": 0.3}})"},
    {"Burn", R"({"EntityActActorEffect": {"effectName": "Fire.prefab", "attachToActor": true, "isTargetActor": true}},
                {"EntityActActorEffect": {"effectName": "Ice.prefab", "keepPosition": true, "isTargetActor": true}},
                {"EntityActSceneEffect": {"effectName": "Fire.prefab", "isRepeat": true, "repeatInterval": 0.3}},
                {"EntityActSceneEffect": {"effectName": "Ice.prefab", "ignoreMask": 2}})"},
    {"Freeze", R"({"EntityActPauseAnimation": {"triggerTime": 0.2, "pauseMove": true}})"},
    {"Vanish", R"({"EntityActActorVisible": {"destoryRevert": true}})"},
    {"Gray", R"({"EntityActCardBattleSceneSkillGray": {}}, {"EntityActCardHideEntity": {"triggerTime": 0.4}},
                {"EntityActCardBattleTargetAnimation": {"hitName": "hit"}}, {"EntityActCardBattleCameraFull": {}})"},
    {"Roar", R"({"EntityActCardBattleAudio": {"cueName": "Roar", "mLoop": true}},
                {"EntityActCardBattleAudio": {"cueName": "Blow", "triggerTime": 0.5, "use3DSound": true}})"},
    {"Swing", R"({"EntityActCardBattleEquipAnimator": {"solt": "RHand", "animatorName": "swing", "useCutomBinding": true}})"},
    {"Event", R"({"EntityActCardBattleEventPoint": {"triggerTime": 0.3}},
                 {"EntityActActorEffect": {"effectName": "Fire.prefab", "triggerTime": 0.2}},
                 {"EntityActActorEffect": {"effectName": "Ice.prefab", "triggerTime": 0.4}})"},
    {"Flight", R"({"EntityActCardBattleSkillCamera": {"cameraPrefabName": "Flight.prefab"}},
                  {"EntityActCardBattleScreenEffect": {"eventId": 1}}, {"EntityActCardBattleCameraFull": {}},
                  {"EntityActCardBattleCameraShake": {"triggerTime": 0.5}})"},
    {"Shake", R"({"EntityActCameraShake": {"lifeTime": 9}}, {"EntityActCameraZoom": {"zoomTarget": 3}})"},
    {"Shot", R"({"EntityActVirtualProjectile": {"effectPrefab": "Fire.prefab", "impactEffect": "Ice.prefab", "time": 1}})"},
};

// A cut-scene with two of them.
inline constexpr char kCut[] = R"({"TimelineAsset": {"tracks": [
  {"GroupTrack": {"name": "Caster", "tracks": [{"AnimationTrack": {"name": "Body", "clips": [
    {"start": 0, "duration": 1.5, "asset": {"AnimationPlayableAsset": {"clip": "attack.asset"}}}]}}]}},
  {"GroupTrack": {"name": "Target", "tracks": [{"AnimationTrack": {"name": "Body", "clips": [
    {"start": 0, "duration": 1.5, "asset": {"AnimationPlayableAsset": {"clip": "hit.asset"}}}]}}]}},
  {"GroupTrack": {"name": "Bind", "tracks": [{"EquipEventTrack": {"name": "Draw", "clips": [
    {"start": 0.1, "duration": 0.2, "asset": {"EquipEventClip": {"template": {"EquipSolt": "RHand", "Param": "self", "isInit": true}}}},
    {"start": 1.2, "duration": 0.2, "asset": {"EquipEventClip": {"template": {"EquipSolt": "RHand", "OperType": "RevertToDefault", "isInit": true}}}}]}}]}}]}})";

// Each figure has four parts to be dressed, and a giant's form.
inline Velkin::Resources::ResourcesTest::Files FighterFiles() {
  Velkin::Resources::ResourcesTest::Files files = Velkin::Scenes::FigureFiles();
  std::string parts;
  // Each part begins with a comma, since the text is put behind another child in a list.
  for (int part = 0; part < 4; ++part)
    parts += R"(, {"name": "Part", "components": {"SkinnedMeshRenderer": {"materials": ["0.mat"], "bones": ["root/Hips"]}}})";
  for (auto& [name, content] : files) {
    // Matches a Bone that has nothing but its name. It stays and gets new neighbours: root with
    // Hips below it, which is the bone path the parts name, and then the four parts. Weapons have
    // such a Bone too and get none of this, as they are added later.
    content = host::ReplaceAll(content, R"({"name": "Bone"})",
                               R"({"name": "Bone"}, {"name": "root", "children": [{"name": "Hips"}]})" + parts);
  }
  // They can grow.
  for (const char* name : {"Legacy", "Graph", "Engine"}) {
    // Looked up anew for each name, since push_back may move the files. FigureFiles has to bring
    // all three names.
    const auto figure = std::ranges::find(files, Format("{0}.prefab", name), &std::pair<std::string, std::string>::first);
    // A giant differs from his figure in two things: [0, 1, 0] becomes [0, 3, 0], and Legacy_ gets
    // Giant before it. Model in Fighters.cpp builds the same file names.
    files.push_back({Format("Giant{0}.prefab", name),
                     host::ReplaceAll(host::ReplaceAll(figure->second, "[0, 1, 0]", "[0, 3, 0]"), "Legacy_", "GiantLegacy_")});
  }
  // LookAt takes order 1 as normal and leaves it out. The speed of 2 is in its text, so a speed
  // that was changed and not put back shows.
  for (const char* name : {"Fire", "l_Fire", "Ice", "FakeShadow", "Scar"})
    files.push_back({Format("{0}.prefab", name), R"({"components": {"ParticleSystem": {"main": {"simulationSpeed": 2}},
      "ParticleSystemRenderer": {"sortingOrder": 1}}})"});
  for (const char* name : {"Sword", "Axe"})
    files.push_back(
        {Format("{0}.prefab", name), R"({"children": [{"name": "Bone"}, {"name": "Hand"}], "components": {"Animator": {},
      "MeshRenderer": {"materials": ["0.mat"]}, "VlkAnimator": {"states": [{"name": "standy", "clip": "Stand.asset"},
      {"name": "swing", "clip": "attack.asset"}, {"name": "attack", "clip": "attack.asset"}]}}})"});
  // GiveToRig switches this RigBrain on and off and puts the view back to the same 40.
  for (const char* name : kScenes)
    files.push_back({name, R"({"children": [{"name": "Eye", "components": {"Camera": {"fieldOfView": 40}, "RigBrain": {}}}]})"});
  files.push_back({"Flight.prefab", R"({"children": [{"name": "Bone", "children": [{}]}], "components": {"Animator": {},
    "VlkAnimator": {"states": [{"name": "Default"}, {"name": "a", "clip": "Stand.asset"}]}}})"});
  // Five skins, 0 to 4, as many as ChangeSkin draws from. The mark is the skin's number, so the
  // material on a renderer tells which one is worn: skin 3 has _Mark 3. Doubled braces come out of
  // Format as single ones.
  for (int skin = 0; skin <= 4; ++skin) {
    files.push_back({Format("{0}.mat", skin), Format(R"({{"values": {{"_Mark": {0}}}}})", skin)});
    files.push_back({Format("{0}.asset", skin), Format(R"({{"SkinPartRes": {{"material": "{0}.mat", "bones": ["Hips"],
      "dataBones": [{{"parentNodes": [{{"name": "Hips"}}]}}]}}}})",
                                                       skin)});
  }
  files.push_back({"CutTracks.asset", kCut});
  // EReplaceTypes has the names of the three group tracks of kCut, in the same order. Nothing
  // plays on waking: Film starts it.
  files.push_back({"Cut.prefab", R"({"components": {"PlayableDirector": {"asset": "CutTracks.asset", "playOnAwake": false},
    "GameTimelineConfig": {"TargetPosition": [0, 0, 3], "CasterRotation": [0, 90, 0], "EReplaceTypes": ["Caster", "Target", "Bind"]}}})"});
  // The steps go in as an argument, so their braces stay single, while those of the frame around
  // them are doubled.
  auto act = [](const char* steps, float lifeTime) {
    return Format(R"({{"EntityActData": {{"mLifeTime": {0}, "components": [{1}]}}}})", lifeTime, steps);
  };
  // With a life of 1.5, the event at 0.3 falls between the effects at 0.2 and 0.4: when it comes,
  // one has begun and the other has not.
  for (const auto& [name, steps] : kActs) files.push_back({Format("{0}.asset", name), act(steps, 1.5f)});
  // The aura isn't in kActs, so neither acts_ nor Encore plays it; Radiate starts and stops it by
  // name.
  files.push_back(
      {"Aura.asset", act(R"({"EntityActActorEffect": {"effectName": "Fire.prefab", "attachToActor": true, "maxTime": 0}},
                                           {"EntityActCardBattleAudio": {"cueName": "Hum", "mLoop": true}})",
                         0)});
  // Nobody looks on.
  for (auto& [name, content] : files)
    content = host::ReplaceAll(content, R"("VlkAnimator": {)", R"("VlkAnimator": {"cullingMode": "AlwaysAnimate", )");
  return files;
}
