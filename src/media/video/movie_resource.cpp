/*
 * Passes every call on to a cache of films by name. The cache template is complete only here, so
 * the constructor and destructor that make and delete it must stand in this file.
 */
#include "media/resources/named_cache.h"
#include "media/video/movie.h"

ozu_DirectMovieResource::ozu_DirectMovieResource()
    : m_cache(std::make_unique<ozu_DirectMovieCache>())
{ }

ozu_DirectMovieResource::~ozu_DirectMovieResource() = default;

ozu_DirectMovie* ozu_DirectMovieResource::Load(const char* name)
{
    return m_cache->Load(name);
}

void ozu_DirectMovieResource::ReleaseByName(const char* name)
{
    m_cache->ReleaseByName(name);
}

void ozu_DirectMovieResource::Release(ozu_DirectMovie* movie)
{
    m_cache->Release(movie);
}

// Search paths are static in the cache class and do not belong to this object's m_cache.
i32 ozu_DirectMovieResource::AddSearchPath(std::string_view folder)
{
    return ozu_DirectMovieCache::AddSearchPath(folder);
}

void ozu_DirectMovieResource::RemoveSearchPath(std::string_view folder)
{
    ozu_DirectMovieCache::RemoveSearchPath(folder);
}
