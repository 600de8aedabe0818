/*
 * Fixed numbers, asset names and folder paths kept in one place. Const holds limits, ids, angles
 * and the names of single assets; Path holds the folders, which callers join with a name to get a
 * full path. The texts are plain C strings, so one side of a + must be a std::string, and ==
 * between two of them compares addresses instead of letters. Each path is written out in full, so
 * renaming a folder means changing every constant that contains it.
 */
#pragma once

#include "framework/framework.h"

namespace Korvane {

namespace Const {
inline constexpr int MAX_LEVEL_MONSTER = 100;
inline constexpr int MAX_REINFORCE_ENEMY_PROB = 1000;
// Together with the height this gives an upright screen of 9 to 16, a ratio of 0.5625.
inline constexpr int ReferenceScreenWidth = 1080;
inline constexpr int ReferenceScreenHeight = 1920;
inline constexpr float WorldObjectAngleX = 30;
inline constexpr float WorldCameraAngleX = 70;
// The id of one world, not a kind of world: E_WorldType::Tutorial is 4.
inline constexpr int TUTORIAL_WORLD_ID = 1100;
// Item ids are a different numbering from E_ItemType. The 4 of ITEM_ID_CONTINUE, for example, is
// Equip there, so an id must not be cast to a type.
inline constexpr int ITEM_ID_COIN = 1;
inline constexpr int ITEM_ID_CONTINUE = 4;
inline constexpr int GLOOMRIFT_MAX_LEVEL = 10;
// As a factor on time, 0.1 lets a tenth of a second of game time pass in each real second.
inline constexpr float CHARACTER_SWAP_TIEMSCALE = 0.1f;
inline constexpr int MAX_SELL_COUNT = 50;

inline constexpr const char* SORTING_LAYER_STAGE_FIELDOBJECT = "StageFieldObject";
// These three names already contain the folder Common/Ingame/, so RES_EFFECT_COMMON_INGAME must
// not be put before them again.
inline constexpr const char* GROUND_BIG_PREFAB_NAME = "Common/Ingame/WarningAttackGroundBig";
inline constexpr const char* GROUND_FILL_PREFAB_NAME = "Common/Ingame/WarningAttackGroundFill";
inline constexpr const char* GROUND_LINE_FILL_PREFAB_NAME = "Common/Ingame/WarningAttackGroundLineFill";
inline constexpr const char* HERO_AI_ASSET_PATH = "Player/HeroBattleAI";
inline constexpr const char* NC_KEY_AI_TARGET = "target";

inline constexpr const char* STAGE_ASSET_ATLAS_TILE_NAME = "Tile";
inline constexpr const char* STAGE_ASSET_MASK_FOLDER_NAME = "Mask";
inline constexpr const char* STAGE_ASSET_TOP_NAME = "Top";
inline constexpr const char* STAGE_ASSET_BOTTOM_NAME = "Bottom";
inline constexpr const char* STAGE_ASSET_SIDE_LEFT_NAME = "SideLeft";
inline constexpr const char* STAGE_ASSET_SIDE_RIGHT_NAME = "SideRight";
// The text puts the side first, "SideLeftTop", while the constant puts the top first. Assets have
// to be named after the text.
inline constexpr const char* STAGE_ASSET_SIDE_TOP_LEFT_NAME = "SideLeftTop";
inline constexpr const char* STAGE_ASSET_SIDE_TOP_RIGHT_NAME = "SideRightTop";
inline constexpr const char* STAGE_ASSET_ATLAS_SPRITE_NAME = "Sprites";
inline constexpr const char* STAGE_ASSET_BLOCK_NAME = "Block";

// The prefixes end in an underscore, so a caller appends the bare rest: "Voice_" and "Attack" give
// "Voice_Attack".
inline constexpr const char* PREFIX_VOICE = "Voice_";
inline constexpr const char* PREFIX_CHARGE = "Charge_";
inline constexpr const char* PREFIX_DAMAGED = "Damaged_";
inline constexpr const char* PREFIX_DEAD = "Dead_";
}  // namespace Const

// The folders that assets lie in.
namespace Path {
// Except for RES_SPINE_UI_SUMMON, the paths end in a slash and a file name can follow directly. An
// extra slash would double it.
inline constexpr const char* RES_PREFAB = "Prefabs/";
inline constexpr const char* RES_PREFAB_UI = "Prefabs/UI/";
inline constexpr const char* RES_PREFAB_UI_DIALOGUE = "Prefabs/UI/Dialogue/";
inline constexpr const char* RES_PREFAB_UI_TUTORIAL = "Prefabs/UI/Tutorial/";
inline constexpr const char* RES_PREFAB_UI_SHOP = "Prefabs/UI/Shop/";
inline constexpr const char* RES_PREFAB_POPUP = "Prefabs/UI/Popup/";
inline constexpr const char* RES_PREFAB_POPUP_COMPONENT = "Prefabs/UI/Popup/Component/";
// Relative to another root than its neighbours: unlike them it doesn't start with Prefabs/.
inline constexpr const char* RES_PREFAB_NPC = "NPC/";
inline constexpr const char* RES_PREFAB_FIELDOBJECT = "Prefabs/FieldObject/";
inline constexpr const char* RES_PREFAB_FOG = "Prefabs/Fog/";
inline constexpr const char* RES_PREFAB_FOOT_TRAP = "Prefabs/FootTrap/";
inline constexpr const char* RES_PREFAB_GIMMICK_CREATOR = "Prefabs/GimmickCreator/";
inline constexpr const char* RES_VIDEO = "Video/";
inline constexpr const char* RES_SPRITE_ATLAS = "SpriteAtlas/";
inline constexpr const char* RES_CHARACTER_IMAGE = "CharacterImage/";
inline constexpr const char* RES_MISSILE_TOWER = "MissileTower/";
inline constexpr const char* RES_EQUIP_HAT = "EquipHat/";
inline constexpr const char* RES_MATERIALS = "Materials/";
inline constexpr const char* RES_EFFECT = "Effect/";
// The Common/ and BG/ folders leave out the leading Effect/, whereas RES_MISSILE includes it.
// Joining RES_EFFECT with RES_MISSILE would therefore give Effect/Effect/Missile/.
inline constexpr const char* RES_EFFECT_COMMON = "Common/";
inline constexpr const char* RES_EFFECT_BG = "BG/";
inline constexpr const char* RES_EFFECT_COMMON_BUFF = "Common/Buff/";
inline constexpr const char* RES_EFFECT_COMMON_CUTIN = "Common/Cutin/";
inline constexpr const char* RES_EFFECT_COMMON_INGAME = "Common/Ingame/";
inline constexpr const char* RES_EFFECT_COMMON_ENEMY = "Common/Mon/";
inline constexpr const char* RES_EFFECT_COMMON_PLAYER = "Common/PC/";
inline constexpr const char* RES_MISSILE = "Effect/Missile/";
// Under AnimationPanel/, a different folder from the Panel/ of RES_PATH_PANEL.
inline constexpr const char* ANIMATION_PANEL_PREFAB_PATH = "AnimationPanel/Prefab/";
inline constexpr const char* ANIMATION_PANEL_DEFAULT_ANIMATOR_PATH = "AnimationPanel/DefaultAnimator/";
inline constexpr const char* RES_PATH_PANEL = "Panel/";
inline constexpr const char* RES_SCENE_MOVE = "SceneMove/";
inline constexpr const char* RES_SOUND_BGM = "Sound/Bgm/";
inline constexpr const char* RES_SOUND_SE = "Sound/Se/";
inline constexpr const char* RES_SOUND_VOICE = "Sound/Voice/";
inline constexpr const char* RES_SPINE = "Spine/";
inline constexpr const char* RES_SPINE_CHARACTER = "Spine/Character/";
inline constexpr const char* RES_SPINE_CHARACTER_PREFAB = "Spine/Character/Prefab/";
inline constexpr const char* RES_SPINE_UI = "Spine/UI/";
// Without a slash at the end, what is appended continues the last word: adding "A" gives
// Spine/UI/SummonA.
inline constexpr const char* RES_SPINE_UI_SUMMON = "Spine/UI/Summon";
inline constexpr const char* RES_CONFIGURATION = "Configuration/";
inline constexpr const char* RES_BATTLE_STAGE = "Stage/";
inline constexpr const char* RES_BATTLE_STAGE_ASSETS = "StageAssets/";
inline constexpr const char* RES_MASTER_FOR_CLIENT = "Master/";
inline constexpr const char* RES_CHARACTER = "SingleAssets/Character/";
inline constexpr const char* RES_EQUIP_WEAPON = "SingleAssets/EquipWeapon/";
inline constexpr const char* RES_PET = "SingleAssets/Pet/";
inline constexpr const char* RES_MONSTER = "Monster/";
inline constexpr const char* RES_BEHAVIOUR_TREE = "BehaviourTree/";
inline constexpr const char* RES_UIBG_DIALOGUE = "UIBackground/Dialogue/";
inline constexpr const char* RES_UIBG_DUNGEONSTART = "UIBackground/DungeonStart/";
inline constexpr const char* RES_UIBG_STORY = "UIBackground/Story/";
inline constexpr const char* RES_UIBG_WORLDLOADINGROOM = "UIBackground/WorldLoadingRoom/";
inline constexpr const char* RES_TILE = "Tile/";
inline constexpr const char* RES_ANIMATOR = "PlayerAnimator/";
inline constexpr const char* TEXTURE_PATH = "Texture/";
inline constexpr const char* SPRITE_STAGE_PATH = "Sprites/Stage/";
inline constexpr const char* SPRITE_MAP_PATH = "Sprites/Map/";
// The lower-case "numbers" has to match the folder exactly where file names are case-sensitive.
inline constexpr const char* SPRITE_NUMBERS_PATH = "Sprites/Map/numbers/";
inline constexpr const char* SETTING_PATH = "Setting/";
}  // namespace Path

}  // namespace Korvane
