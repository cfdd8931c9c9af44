#pragma once
#include <algorithm>

#include "host/objects/GameObject.h"

namespace host {
class Canvas;
}

namespace SlgGame {

struct GameObjectHelper {
  template <class T>
  static T* AddOrGetComponent(host::GameObject* gameObject) {
    return gameObject->GetOrAddComponent<T>();
  }
  // In pixels from the upper left corner of the screen.
  static host::Rect GetRectInGuiSpace(const host::RectTransform* rectTransform, const host::Canvas* canvas);
  static host::Rect GetRectInGuiSpace(const host::RectTransform* rectTransform);
  static void OpenUrl(const std::string& url);
};

}  // namespace SlgGame

struct CommonUtils {
  // Appends. With `autoUniqueness`, only what isn't there yet.
  template <class T>
  static void CopyFrom(std::vector<T>* dest, const std::vector<T>* src, bool autoUniqueness) {
    for (size_t i = 0, count = dest && src ? src->size() : 0; i < count; ++i)
      if (!autoUniqueness || std::ranges::find(*dest, (*src)[i]) == dest->end()) dest->push_back((*src)[i]);
  }
  static int32_t GetMask(std::string_view str);  // "101" is 5
  static bool IsPressed();                       // a finger, or the left mouse button
};
