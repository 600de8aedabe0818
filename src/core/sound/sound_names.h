/*
 * Lists the fixed names of the game's sound effects and pieces of music, so that code can refer to
 * a value instead of a loose string. Both lists go through the ENUM macro. SoundManager takes its
 * names as std::string, so a value must be turned into text before it is handed to PlaySe or
 * PlayBGM. In E_Se the order carries meaning: BATTLE_SOUND_EFFECT_MAX is a border and no sound, so
 * a new battle effect goes ahead of it and an interface effect behind it. None stands ahead of the
 * border as well, so by position alone it falls among the battle's entries.
 */
#pragma once

#include "engine/reflect/enums.h"
#include "framework/framework.h"

namespace Korvane {

// The named sound effects. Those before BATTLE_SOUND_EFFECT_MAX belong to the battle, the rest to the
// interface.
ENUM(E_Se, None, Move_Step_1, Move_Step_2, Move_Portal, Move_Portal_Step, Tag_Act, Tag_Ready, Tag_Notready,
     PC_Attack_Sword_1, PC_Attack_Sword_2, PC_Attack_Sword_Last_1, PC_Attack_Sword_Last_2, PC_Attack_Gun,
     PC_Attack_Staff, PC_Attack_Staff_Charge, PC_Attack_Staff_Bomb, PC_Attack_Book, PC_Attack_Book_Bomb,
     PC_ChargeAttack_Sword, PC_ChargeAttack_Gun, PC_ChargeAttack_Staff, Get_Healing, Get_Equipment,
     SE_Get_Soul, Get_Relic, Charge_Ready, PC_Damaged_Missile, PC_Damaged_Crash, Die_Player_1, Die_Player_2,
     Condition_Burn, Condition_Poison, Condition_Shock, Enter_Stage, TagSkill_Army_1, TagSkill_Army_2,
     TagSkill_Tinker_1, TagSkill_Maid_1, TagSkill_Maid_2, TagSkill_Bard_1, TagSkill_Bard_2, TagSkill_Bard_3,
     TagSkill_Bard_4, TagSkill_Hermit_1, TagSkill_Hermit_2, TagSkill_Rogue_1, TagSkill_Guard_1,
     TagSkill_Guard_2, TagSkill_Courier_1, TagSkill_Pioneer_1, TagSkill_Enchanter_1, TagSkill_Enchanter_2,
     Mon_Damaged_Missile, Mon_Damaged_Slash, Mon_Damaged_Blow, Mon_Damaged_Shield, Mon_ShieldBreak,
     Mon_Disappear, Die_Monster, Respawn, Mon_Attack_Normal, Mon_Attack_Bomb, Mon_Attack_Homing,
     Mon_Attack_Melee, Mon_Attack_Laser_Ready_1, Mon_Attack_Laser_1, Mon_Phase_Start, Mon_Phase_Condition,
     Portal_Room_Clear, Portal_Boss_Clear, Chain_Boss_Clear, Fanfare, Item_Drop_Equipment, Choices,
     Portal_Alert_Boss, Event_Deathcall_Ring, Event_Deathcall_On, Event_Deathcall_Message, Event_Trial_Bark_1,
     Event_Trial_Bark_2, Event_Trial_On, Event_Shrine_On, Event_Binding_On, Mon_Step_1, Mon_Step_2,
     Mon23_Attack_1, Mon35_Attack_2, Mon37, Mon39, Mon_Attack_Bomb_2, Mon_Attack_Fire_1,
     Mon_Attack_Lightning_1, Mon_Attack_ShockWave_1, Mon_Attack_ShockWave_2, Mon_Attack_Water_1,
     Mon1_Attack_1, Mon1_Attack_2, Mon1_Attack_3, Mon1_Die, Mon2_Attack_1, Mon3_Attack_1, Mon3_Attack_2,
     Mon4_Idle, Mon5, Mon6, Mon7, Mon7_1, Mon7_Relord, Mon7_ShotGun, Mon7_ShotGun_1, Mon7_SniperGun,
     Mon7_SniperGun_1, Mon8, Mon9, Mon9_Idle, Mon10, Mon11, Mon12, Mon12_Attack_1, Mon13_Attack_1,
     Mon13_Attack_2, Mon14_Attack_1, Mon14_Attack_2, Mon15_Attack_1, Mon15_Attack_2, Mon16_Attack_1,
     Mon16_Attack_2, Mon17_Attack_1, Mon17_Special, Mon18, Mon19_Bubble, Mon19_BubbleCrash, Mon20,
     Mon20_Attack_1, Mon20_Attack_2, Mon21_Attack_1, Mon21_Attack_2, Mon22, Mon23, Mon23_1, Mon24, Mon25,
     Mon26, Mon26_Attack_1, Mon26_Attack_2, Mon26_Attack_2_1, Mon27, Mon28, Mon29, Mon30, Mon31, Mon31_1,
     Mon32, Mon34, Mon35_Attack_1, Mon35_Attack_1_1, BATTLE_SOUND_EFFECT_MAX, Touch, Back, Cancel,
     Outgame_Popup_Appear, Attendance_Stamp, Gacha_Phone, Gacha_Macaron, Gacha_WaterDrop, Gacha_Circle,
     Gacha_Circle_Explosion, Gacha_Rare_Macaron, Gacha_MagicCircle, Gacha_Rare_Light, Gacha_Normal,
     Gacha_Rare, Gauge_Up, RankUp, Character_Grow, Equip_LevelUp, Equip, BossRaid_Wait, SE_Boss_Appear,
     Victory, Ingame_Popup_Appear, Relic_Shuffle, Emotion_Surprised, Emotion_Sad, Emotion_Happy,
     Emotion_Angry, Talk_1, Talk_2, Countdown, Equip_Fusion, Trap_Spike, Event_Spin_Shuffle_01,
     Event_Spin_Result_01, Event_Spin_Result_02, Result_Fusion, Event_Bingo_Bonus_01, Event_Bingo_Result_01);

// Unlike E_Se, this list has neither a None nor a marker that parts it into ranges. Silence isn't
// in it: SoundManager's ProcessBgmGroupKey takes the string "Mute" for that. Bgm_Boss,
// Bgm_Boss_Final and Bgm_Boss_Clear each come as a pair ending in _intro and _loop, so a change to
// one half has to keep its partner in step. PlayBGM loops unless told otherwise, so a piece that
// is to end and give way to another needs isLoop set to false.
ENUM(E_Bgm, Bgm_Lobby, Bgm_Title, Bgm_Combat_1, Bgm_Combat_Neon, Bgm_Boss_intro, Bgm_Boss_loop,
     Bgm_Boss_Final_intro, Bgm_Boss_Final_loop, Bgm_Boss_Clear_intro, Bgm_Boss_Clear_loop, Bgm_Durirude_1,
     Bgm_Multi_1);

}  // namespace Korvane
