#pragma once

#include "engine/core/Promise.h"

#include <memory>
#include <string>

namespace Engine {
class SceneObject;
class Texture;
}  // namespace Engine

/// Takes pictures of single things for screens.
namespace IconStudio {

using Icon = std::shared_ptr<Engine::Texture>;

/// Resolves for one picture in each frame: many at once would hold it up.
Engine::Promise<> Turn();

/// Makes an object from a template, for Film. Nobody sees it.
Engine::SceneObject& Open(const std::string& templateName);

/// The picture of that name, as long as somebody shows it; else none.
Icon Find(const std::string& name);

/// Films the figure below an object so that it fills a square picture, and keeps that under a name. The
/// object is removed.
Icon Film(Engine::SceneObject& set, const std::string& name, int size);
/// The same of all that stands before the object, as it stands: so many metres above and below it.
Icon Film(Engine::SceneObject& set, const std::string& name, int size, float halfHeight);

}  // namespace IconStudio
