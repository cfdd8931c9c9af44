/*
 * Collects renderers under their keys in a list and looks them up in a table, which is made from
 * that list at the first question.
 */
#include "ui/widgets/helpers/MiniMapBinding.h"

#include "host/base/Log.h"

using host::Console;
using host::LogType;

REGISTER(MiniMapBinding);

void MiniMapBinding::SetBinding(const std::string& id, host::Renderer* renderer) {
  if (!renderer) return Console::Write(LogType::Error, "[MiniMapBinding.SetBinding] renderer is null: " + id);
  auto known = std::ranges::find(Bindings, id, &BindingItem::key);
  if (known == Bindings.end()) Bindings.push_back({id, renderer});
  else if (known->renderer != renderer) Console::Write(LogType::Error, "[MiniMapBinding.SetBinding] key exists: " + id);
}

const MiniMapBinding::BindingItem* MiniMapBinding::GetBindingItem(std::string_view key) {
  // Filled just once, so pointers handed out stay valid as long as the component. Of equal keys in
  // the list, the last wins.
  if (!std::exchange(_isInited, true))
    for (const BindingItem& item : Bindings) BindDic[item.key] = item;
  auto found = BindDic.find(key);
  return found == BindDic.end() ? nullptr : &found->second;
}
