#include "puzzle/spine/SpineResMgr.h"

namespace Chess::Utility {

bool SpineResMgr::s_playing = true;

void SpineResMgr::OnInit() {
  s_playing = true;
  pool = std::make_unique<InstantiateObjectPool>(transform());
  cacheMaxCount(15);
  cachePerObjectMaxCount(10);
}

void SpineResMgr::OnRelease() {
  s_playing = false;
  for (const std::string& key : pool->GetCacheObjectKeys()) pool->DestroyCache(key);
}

}  // namespace Chess::Utility
