// kx3pack SAMPLE GAME KEPT: makes the folder GAME that the shell starts in from
// what people edit in SAMPLE.
#include "packer/films.h"
#include "packer/pictures.h"
#include "packer/rules.h"
#include "packer/sounds.h"
#include "packer/texts.h"

#include <iostream>

int main(int count, char** arguments)
{
    if (count != 4) {
        std::cerr << "kx3pack SAMPLE GAME KEPT\nMakes the folder GAME from SAMPLE. "
                     "KEPT holds what was drawn before.\n";
        return 2;
    }
    const std::filesystem::path sample = arguments[1];
    GameFolder game(arguments[2]);
    try {
        DrawingTable drawings(sample / "pictures", arguments[3]);
        const Sounds sounds = MakeSounds(sample);
        PackPictures(sample, drawings, game);
        PackFilms(sample, drawings, sounds, game);
        PackSounds(sounds, game);
        PackTexts(sample, game);
        PackRules(sample, game);
        game.Write();
        drawings.RemoveUnused();
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
