/*
 * Registers Mask3D with the host; its behaviour stands in the class.
 */
#include "ui/widgets/meshes/Mask3D.h"

REGISTER(Mask3D);
