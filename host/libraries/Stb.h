#pragma once
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 16384
#define STBI_WRITE_NO_STDIO
#include <stb_image.h>
#include <stb_image_write.h>
