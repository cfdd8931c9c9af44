#pragma once

// A lit village on a plain, turning below the camera: clones of one template.
void MakeSampleScene();
