#pragma once
// Only to write pictures: reading is for libraries that stand up to broken files.
#define STBI_WRITE_NO_STDIO
#include <stb_image_write.h>
