// The face of a named person or of a native people in a rounded frame.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"
#include "rules/npc/NpcFaces.h"

class NpcPortrait : public Fluent<NpcPortrait> {
public:
    static constexpr float SIDE = 72;

    NpcPortrait();

    NpcPortrait& show(const NpcAtlasLib::Cell& face, const Colour& accent = palette::NEON_BLUE);
    NpcPortrait& show_npc(const NpcLogic::Person& npc) { return show(NpcFaces::face(npc), NpcLogic::race_color(npc.race)); }
    NpcPortrait& show_native(const Text& body_id, int64_t seed) { return show(NpcFaces::native_pick(body_id, seed)); }
    NpcPortrait& show_by_use(const Text& tag, int64_t seed) { return show(NpcAtlasLib::pick(List::of(tag), seed)); }
    NpcPortrait& lit(bool lit) { return redraw_with(lit_, lit); } // somebody with something to say

    static int64_t native_seed(int64_t system, int64_t body);   // one face speaks for each world
    static Rect fit_region(Rect cell, float aspect);            // the part of a cell that fills such a frame: faces sit at the top

protected:
    void draw(Canvas& canvas) override;

private:
    void draw_picture(Canvas& canvas, Points frame) const;

    Colour accent_;
    Texture picture_;                                  // the cell alone
    bool lit_ = false;
};
