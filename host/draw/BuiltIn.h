#pragma once
// What drawing brings along.

namespace host {

class Material;
class Object;
class Texture;

Texture* WhiteTexture(bool cube = false);
Material* BuiltInMaterial(const char* shader);

// What nobody else ends goes when the window closes; whoever asks for it again gets a new one.
void EndWithWindow(Object* thing);
void EndBuiltIns();

}  // namespace host
