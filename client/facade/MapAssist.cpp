/*
 * Defines the slots through which news of map marks travels, so the code that changes marks
 * needn't know the code that draws them.
 */
#include "facade/MapAssist.h"

namespace SlgGame::Facade {

Action<> MapAssist::OnAllBookMarkInit, MapAssist::OnBookMarkDeleteAll;
Action<int64_t> MapAssist::OnBookMarkChanged, MapAssist::OnBookMarkDelete;
Action<> MapAssist::OnAllAlncMarkInit, MapAssist::OnAlncMarkDeleteAll, MapAssist::OnAlncMarkUIDeleteAll;
Action<int64_t> MapAssist::OnAlncMarkChanged, MapAssist::OnAlncMarkDelete;
Action<> MapAssist::OnAlncMarkRedPointChanged;

Action<> BookMarkToggle::DisableBookMark;
Action<bool> BookMarkToggle::SwitchBookMarkToggle;

}  // namespace SlgGame::Facade
