// Names of the media layer, for those who only point at them.
#pragma once

class ozu_Blitter;
class ozu_CursorImage;
class ozu_DirectMovieResource;
class ozu_FileFormats;
class ozu_Font;
class ozu_Image;
class ozu_Joystick;
class ozu_Keyboard;
class ozu_Mouse;
class ozu_SoundManager;
class ozu_Surface;

template <class T> class ozu_NamedCache;

using ozu_ImageCache = ozu_NamedCache<ozu_Image>;
using ozu_CursorImageCache = ozu_NamedCache<ozu_CursorImage>;
using ozu_FontCache = ozu_NamedCache<ozu_Font>;
