/*
 * Names the members of each module for a host::FieldList, which receives every member by reference
 * under a string key. ParticleSystemData::Fields is the root and passes the modules; each module
 * passes its curves, gradients and plain values in turn. The keys are the names used in files, so
 * a member can be renamed in C++ as long as its key stays. Values go through as they are, and
 * limits are applied later, in OnCreate and Bake.
 */
#include "ecs/particles/ParticleSystemData.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"

namespace ECS {

void ParticleModules::MinMaxCurve::Fields(host::FieldList& f) {
  f("Min", Min);
  f("Max", Max);
  // This key starts with a small letter, unlike the others. Changing it to match them would name a
  // different field.
  f("mode", mode);
}

// A gradient has no mode, so just its two ends are listed.
void ParticleModules::MinMaxGradient::Fields(host::FieldList& f) {
  f("Min", Min);
  f("Max", Max);
}

void ParticleModules::MainData::Fields(host::FieldList& f) {
  // Any value is accepted here, 0 included; Bake raises it to at least 0.1.
  f("Duration", Duration);
  f("Loop", Loop);
  f("StartDelay", StartDelay);
  f("StartLifeTime", StartLifeTime);
  f("StartSpeed", StartSpeed);
  f("StartSizeSeparateAxes", StartSizeSeparateAxes);
  f("StartSizeX", StartSizeX);
  f("StartSizeY", StartSizeY);
  f("StartSizeZ", StartSizeZ);
  f("StartRotationSeparateAxes", StartRotationSeparateAxes);
  f("StartRotationX", StartRotationX);
  f("StartRotationY", StartRotationY);
  f("StartRotationZ", StartRotationZ);
  f("StartColor", StartColor);
  f("SimulationSpace", SimulationSpace);
  f("SimulationSpeed", SimulationSpeed);
  f("MaxParticles", MaxParticles);
  f("ScalingMode", ScalingMode);
}

void ParticleModules::BurstData::Fields(host::FieldList& f) {
  f("Time", Time);
  f("Count", Count);
}

void ParticleModules::EmissionData::Fields(host::FieldList& f) {
  f("RateOverTime", RateOverTime);
  // The order of the list is kept through baking, where the index of a burst picks its trigger
  // bit.
  f("Bursts", Bursts);
}

void ParticleModules::ShapeData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  f("ShapeType", ShapeType);
  f("Angle", Angle);
  f("Radius", Radius);
  f("Length", Length);
  f("RadiusThickness", RadiusThickness);
  // Degrees, like Angle; Bake adds the radians.
  f("Arc", Arc);
  f("Position", Position);
  f("Rotation", Rotation);
  f("Scale", Scale);
}

void ParticleModules::VelocityOverLifeTimeData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  f("WorldSpace", WorldSpace);
  f("SpeedX", SpeedX);
  f("SpeedY", SpeedY);
  f("SpeedZ", SpeedZ);
  // The orbital curves hold radians for each update, so their effect depends on the frame rate,
  // while the speeds are per second.
  f("OrbitalX", OrbitalX);
  f("OrbitalY", OrbitalY);
  f("OrbitalZ", OrbitalZ);
  f("OrbitalOffsetX", OrbitalOffsetX);
  f("OrbitalOffsetY", OrbitalOffsetY);
  f("OrbitalOffsetZ", OrbitalOffsetZ);
  f("Radial", Radial);
  f("SpeedModifier", SpeedModifier);
}

void ParticleModules::LimitVelocityOverLifeTimeData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  f("WorldSpace", WorldSpace);
  f("SeparateAxes", SeparateAxes);
  // Without SeparateAxes this curve alone limits the length of the whole velocity, and the other
  // two go unread.
  f("LimitX", LimitX);
  f("LimitY", LimitY);
  f("LimitZ", LimitZ);
  f("Dampen", Dampen);
}

void ParticleModules::ColorOverLifeTimeData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  f("Color", Color);
}

void ParticleModules::SizeOverLifeTimeData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  f("SeparateAxes", SeparateAxes);
  f("SizeX", SizeX);
  f("SizeY", SizeY);
  f("SizeZ", SizeZ);
}

void ParticleModules::RotationOverLifeTimeData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  f("SeparateAxes", SeparateAxes);
  f("AngularVelocityX", AngularVelocityX);
  f("AngularVelocityY", AngularVelocityY);
  f("AngularVelocityZ", AngularVelocityZ);
}

void ParticleModules::TextureSheetAnimationData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  // Counts below 1 get through here and are raised to 1 by Bake.
  f("NumTilesX", NumTilesX);
  f("NumTilesY", NumTilesY);
  f("FrameOverTime", FrameOverTime);
  f("StartFrame", StartFrame);
  f("CycleCount", CycleCount);
}

void ParticleModules::TrailData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  f("Ratio", Ratio);
  f("LifeTime", LifeTime);
  f("WidthOverTrail", WidthOverTrail);
  f("ColorOverTrail", ColorOverTrail);
  f("ColorOverLifetime", ColorOverLifetime);
  f("InheritParticleColor", InheritParticleColor);
  f("SizeAffectsLifetime", SizeAffectsLifetime);
  f("SizeAffectsWidth", SizeAffectsWidth);
  // Listed although Bake leaves it out, so that the module still covers what a file holds. The
  // same is true of ScalingMode in Main, and of NormalDirection and the two particle sizes in the
  // renderer.
  f("WorldSpace", WorldSpace);
  f("MinVertexDistance", MinVertexDistance);
}

void ParticleModules::CustomData::Data::Fields(host::FieldList& f) {
  f("Mode", Mode);
  f("Color", Color);
  // The list may have any length here; Bake keeps the first four curves.
  f("Value", Value);
}

void ParticleModules::CustomData::Fields(host::FieldList& f) {
  f("Enabled", Enabled);
  // Data1 ends up in a particle's CustomData1 and Data2 in its CustomData2, so swapping the keys
  // would swap what a material is given.
  f("Data1", Data1);
  f("Data2", Data2);
}

void ParticleModules::RendererData::Fields(host::FieldList& f) {
  f("RenderMode", RenderMode);
  f("VelocityScale", VelocityScale);
  f("LengthScale", LengthScale);
  f("NormalDirection", NormalDirection);
  f("Mesh", Mesh);
  f("Material", Material);
  f("TrailMaterial", TrailMaterial);
  f("MinParticleSize", MinParticleSize);
  f("MaxParticleSize", MaxParticleSize);
  f("Alignment", Alignment);
  f("Pivot", Pivot);
  f("ApplyActiveColorSpace", ApplyActiveColorSpace);
}

// The modules are passed as optionals, and one that stays empty is no error yet: Check reports it
// when OnCreate runs. Its messages use the same names as these keys, so they point straight at the
// field to add; keep the two lists in step.
void ParticleSystemData::Fields(host::FieldList& f) {
  f("StopDelay", StopDelay);
  f("Main", Main);
  f("Emission", Emission);
  f("Shape", Shape);
  f("VelocityOverLifeTime", VelocityOverLifeTime);
  f("LimitVelocityOverLifeTime", LimitVelocityOverLifeTime);
  f("ColorOverLifeTime", ColorOverLifeTime);
  f("SizeOverLifeTime", SizeOverLifeTime);
  f("RotationOverLifeTime", RotationOverLifeTime);
  f("TextureSheetAnimation", TextureSheetAnimation);
  f("Trail", Trail);
  f("Custom", Custom);
  f("Renderer", Renderer);
}

}  // namespace ECS
