/*
 * Converts vectors and quaternions between glm and Bullet.
 */
#pragma once

#include <LinearMath/btQuaternion.h>
#include <LinearMath/btVector3.h>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

inline btVector3 ToBullet(glm::vec3 v) { return {v.x, v.y, v.z}; }
// Bullet takes w last, while glm's constructor takes it first by default.
inline btQuaternion ToBullet(glm::quat q) { return {q.x, q.y, q.z, q.w}; }
inline glm::vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

}  // namespace engine
