#pragma once

// The town of the packaged content: a lit scene of cloned templates under a canvas.
void LoadSampleScene();
void CloseSampleScene();
