/*
 * Defines the records behind three missile tables as plain field lists without logic of their own.
 * The first argument of the base is the key type: text for the missile itself, int for its scripts
 * and properties. Many numbers are stored scaled, with the unit noted beside the field, so code
 * that reads a row has to convert them. A downloaded table with a known record is checked against
 * it before it is stored, so a changed field here also changes which files are accepted.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// One missile, keyed by text: as no field is named Key, MasterWriter takes the first text field,
// MissileId, and not id. A text field put before MissileId, or one named Key, would change the key
// of written tables. The updater counts this table and MissileScriptMaster among the bundled ones,
// so a file of another size on disk doesn't make it fetch them again; a missing list entry or a
// newer version does.
struct MissileMaster : MasterBase<std::string, MissileMaster> {
  // A third item is the field's default, such as ShootProbability at 1000‰, which is 100%. With
  // the units noted here, a SpeedStartMin of 250 stands for 2.5, a Rotation of 450 for 45° and a
  // Scale of 1500 for 1.5.
  FIELDS((int, id), (NullableString, MissileId), (NullableString, Prefab), (NullableString, BulletType),
         (NullableString, DestroyMissileScript), (NullableString, MissileProperty1),
         (NullableString, MissileProperty2), (NullableString, SpawnPosition), (int, IgnoreObstacle),
         (int, ObstacleForwardOnly), (int, KnockbackRate /*‰*/), (int, GuideAngle), (float, GuideCurveSpeed),
         (int, SkillRate /*‰*/), (int, AddCritical), (int, IgnoreChildSpawn), (int, SpeedStartMin /*0.01*/),
         (int, SpeedAccel /*0.01*/), (int, LimitSpeedMin /*0.01*/), (int, LimitSpeedMax /*0.01*/),
         (float, LifeTime /*s*/), (float, ColliderStartDelay /*s*/), (float, ColliderResetTime /*s*/),
         (int, Penetration), (int, Scale /*‰*/), (int, ScaleAccel /*‰*/), (int, ScaleMin /*‰*/),
         (int, ScaleMax /*‰*/), (int, Rotation /*0.1°*/), (int, RotationAccel /*0.1°*/),
         (int, RotationMin /*0.1°*/), (int, RotationMax /*0.1°*/), (int, DistanceMin), (int, DistanceMax),
         (NullableString, CreateEffect), (NullableString, DestroyEffect), (NullableString, HitEffect),
         (NullableString, ObstacleCollisionEffect), (int, UseAbsDistance),
         (int, CheckOverlapDamageBySameMissile), (NullableString, CreateSE), (NullableString, HitDamageSE),
         (NullableString, HitObstacleSE), (NullableString, DestroySE), (float, WarningTime /*s*/),
         (float, StartDelayTime /*s*/), (int, CustomParam1), (int, SpeedStartMax /*0.01*/),
         (int, ForceKnockBack), (int, UseSpeedAccel), (int, UseScaleAnimation), (int, UseRotationAnimation),
         (int, UseCustomPosition), (float, CustomPositionX), (float, CustomPositionY),
         (float, CustomPositionZ), (int, IgnoreMissileBlocker), (int, LinkParentMove),
         (int, DistanceDivision), (int, UseRotateAroundByStartPosition),
         (float, RotateAroundByStartPositionStartDelay /*s*/), (float, RotationLifeTime /*s*/),
         (float, RotationStartDelay /*s*/), (float, RotationInverseTime /*s*/),
         (NullableString, WarningPrefab), (int, IsRemoveMissile), (NullableString, MoveMissileScript),
         (float, MoveMissileStartDelay /*s*/), (float, MoveMissileRepeatTime /*s*/),
         (int, MoveMissileLimitCount), (int, IsMeleeMissile), (float, WarningRange),
         (float, SpeedAccelStartDelay /*s*/), (int, LinkParentDirection), (float, GuideDelay /*s*/),
         (float, GuideEndDelay /*s*/), (int, ShootProbability, 1000 /*‰*/),
         (float, ScaleAccelStartDelay /*s*/), (NullableString, MissileDestroyType, "All"),
         (int, IgnorePenetration), (int, IgnoreReflection), (int, DestroyMissileEnemy, 1),
         (int, DestroyMissileObstacle, 1), (int, DestroyMissileLifeTime, 1),
         (NullableString, PenetrateMissileScript), (int, PenetrateMissileScriptCount),
         (float, CreateSEDelay /*s*/), (float, HitDamageSEDelay /*s*/), (float, HitObstacleSEDelay /*s*/),
         (float, DestroySEDelay /*s*/), (int, ApplyCriticalRate, 1), (NullableString, ElementType, "Neutral"),
         (int, IsAreaOfEffect), (int, IgnoreWalls), (int, ApplyCharacterElementType),
         (int, ApplyShooterAsKnockbackOrigin), (NullableString, TrailEffect),
         (float, HitCameraShakeTime /*s*/), (float, HitCameraShakePower), (float, HitStopTime /*s*/),
         (float, KnockBackTime, 0.1f /*s*/), (int, FixEffectDirection), (int, UpdateTarget),
         (int, RemoveAfterRoomClear))
};

// Firing pattern row of a missile script.
struct MissileScriptMaster : MasterBase<int, MissileScriptMaster> {
  // With int keys the first field is the key, so id has to stay in front; Key is an ordinary
  // column that rows may share. StartDelay is in seconds but MissileCooltime in milliseconds: 1.5
  // against 1500 for the same time.
  FIELDS((int, id), (NullableString, Key), (NullableString, Desc), (NullableString, MissileId),
         (int, UseAbsAngle), (int, AbsAngle), (int, AngleRange), (int, CustomAngle), (int, RandomAngle),
         (float, StartDelay /*s*/), (int, UpdatePosition), (int, UpdateShootDirection),
         (int, MissilePerRandomAngle), (int, MissilePerShot), (int, ShotCount),
         (int, MissilePerWidth /*0.01*/), (float, ShotDelay /*s*/), (NullableString, CreateSE),
         (float, MissilePerDelay /*s*/), (int, IsTeamNeutral), (float, CameraShakeTime /*s*/),
         (int, MissilePerShotInverseAngle), (int, CheckCharacterDie), (NullableString, CreateEffect),
         (int, MissilePerShotInverseOrder), (int, MissileProbability, 1000 /*‰*/),
         (int, MissileCooltime /*ms*/), (int, EnemyWithinRangeCheck), (float, CreateSEDelay /*s*/),
         (int, EnemyOutsideRangeCheck), (int, UseCharacterDirection), (NullableString, CreateCameraEffect),
         (int, DestroyCameraEffect))
};

struct MissilePropertyMaster : MasterBase<int, MissilePropertyMaster> {
  // SkillId is the first text field but not the key, since this table has int keys; rows with the
  // same SkillId don't collide. SkillValue and the numbered Params note no unit.
  FIELDS((int, id), (NullableString, SkillId), (int, Priority), (NullableString, SkillType),
         (NullableString, TargetId), (NullableString, TimeEffectId), (NullableString, MonsterDamageBonusId),
         (NullableString, AttachEffectPos), (NullableString, AttachEffect), (NullableString, CustomEffect),
         (NullableString, CustomEffectPos), (int, LimitInheritCount), (int, SkillValue), (int, Param1),
         (int, Param2), (int, Param3), (int, Param4), (int, Param5), (int, Param6), (int, IsApplyTagSkill),
         (int, IsApplyCharge))
};

}  // namespace Korvane
