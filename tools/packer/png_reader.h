/*
 * Declares the reader that turns a PNG file into a Picture.
 */
#pragma once

#include "packer/drawing.h"

Picture ReadPng(const std::filesystem::path& path);
