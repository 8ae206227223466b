// The face of a named person or of a native people in a rounded frame. Who has no picture gets a drawn face, always the
// same one.
#pragma once
#include "platform/tree/Node.h"
#include "rules/npc/NpcFaces.h"

class NpcPortrait : public Fluent<NpcPortrait> {
public:
    static constexpr float SIDE = 72;

    NpcPortrait();

    NpcPortrait& set_npc(const NpcLogic::Person& npc);
    NpcPortrait& set_native(const Text& body_id, int64_t seed);
    NpcPortrait& set_v2(const NpcAtlasLib::Cell& pick);
    NpcPortrait& set_by_use(const List& tags, int64_t seed, const Text& age = {}, const Text& sex = {});
    NpcPortrait& lit(bool lit) { return redraw_with(lit_, lit); } // somebody with something to say
    NpcPortrait& force_fallback(bool force) { return redraw_with(force_fallback_, force); }   // the drawn face, whatever there is

    bool has_texture() const { return picture_ && !force_fallback_; }

    static int64_t native_seed(int64_t system, int64_t body);   // one face speaks for each world
    static Rect fit_region(Rect region, float aspect);          // the part of a cell that fills such a frame: faces sit at the top

protected:
    void draw(Canvas& canvas) override;

private:
    NpcPortrait& show(const Text& id, const Text& race, const Text& name, const Colour& accent, const NpcFaces::Picture& face);
    void draw_picture(Canvas& canvas, Points frame) const;

    Text id_, race_ = "human", initial_;
    Colour accent_;
    Texture picture_;                                  // its whole cell
    bool whole_ = true, lit_ = false, force_fallback_ = false;
};
