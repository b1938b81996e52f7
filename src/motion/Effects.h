#pragma once
#include "engine/Drawable.h"

// Little pictures that fly, rise or circle for a moment, by name: the sparks of a merge, dust under a house. What each
// looks like stands in one table; an unlisted name gets sparks. Those that go on are started by ParticleManager.
class Effects : public Drawable {
public:
    // At the point, or from then on wherever the object is. It ends by itself.
    static void Play(const std::string& name, WorldPoint at, float scale = 1, Object* on = nullptr);

    enum class Way : std::uint8_t { Burst, Rise, Circle };
    struct Look {
        const char* name;
        const char* picture;
        int count;
        float seconds; // of each piece
        float reach;   // how far the pieces fly, in world units
        float size;
        float rise = 0;      // up in the end, after falling down if negative
        float stagger = 0;   // the last piece starts this much later
        bool behind = false; // under the things
        Way way = Way::Burst;
        float colours = 0; // the pieces' share of the rainbow
        float spin = 0;    // degrees in which a piece turns while it flies; it flutters, too
    };
    static const Look& Find(const std::string& name);
    // Endless: pieces follow each other for as long as the object lives.
    Effects(const Look& look, float scale, bool endless = false);

    void Draw(Canvas& canvas) override;
    Bounds WorldBounds() const override;

private:
    struct Piece {
        Vec2 at;
        float size, angle = 0, breadth = 1;
    };
    Piece PieceAt(int index, float t) const;
    double Now() const;
    const Look& look;
    float scale;
    bool endless;
    double begin;
    float turn; // so that no two bursts are alike
};

// The names of the effects that several parts of the game play.
struct ParticleSystemConfig {
    static constexpr const char *FogClearParticlePrefabName = "ConfettiBlastRainbow",
                                *StunnedCirclingStars = "StunnedCirclingStars", *MatchMagicBuffBlue2 = "MagicBuffBlue2",
                                *DrawnObjectCreatePos = "SwordSpinYellow", *PlantLeaves = "LeavesAndStars",
                                *HealStream2 = "HealStream2", *CurrencyTounched = "MagicCenterGlowYellow",
                                *WorkerAppear = "WorkAppear", *WorkerDisappear = "WorkDisappear",
                                *WorkerDoingRelease = "DustDirtyPoofSoft", *MineCollectRelease = "DustDirtyPoof",
                                *MineBuildRelease = "MineBuildStars", *CloudSmoke = "CloudSmoke",
                                *DropStarBurst2D = "StarBurst2D",
                                *DropStarBurst2D_Event = "fx_LootBall_MapleLeaf_bao01",
                                *DropTrail_Event = "fx_LootBall_MapleLeaf_Trail01",
                                *ObstacleClearEmpty = "SoulExplosionOrange", *WindLootCarries = "PowerupGlow1",
                                *DupeAppear = "StarExplosionOrange", *DupeWaitTo = "SwordHitGreenCritical_Pink",
                                *SeaWaveRight = "Ripples Right", *CastleCanCollect = "FairyDust",
                                *MergeFiveOrOver = "ParticleRoot_MergeFiveOrMore", *MatchEffect = "Hcheng_effect_01",
                                *IsolatedEffect = "Isolate_Premiumland", *LevelIsDying = "ParticleRoot_LevelIsDying",
                                *OpenChestPaticle = "ParticleRoot_OpenChest1", *UnMatchParticle = "Glint",
                                *UnMatchOrTopLevelEffect = UnMatchParticle, *KissAnimalZoo = "ExtraFX",
                                *CastleBuildStars = "BuildStars", *BalloonCollectFx = "fx_yanhua_zhak_yellow_Small";
};
