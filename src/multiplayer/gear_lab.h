// The machine that the player brings to network games, in the shell's gear editor.
#pragma once

class ShellApp;

void RebuildNetCatalogs(ShellApp& app); // the machines that such games allow, out of the shell's own

// False: his machine is not there, and nothing has happened.
bool FindNetVehicle(ShellApp& app);
void EditNetVehicle(ShellApp& app); // which was found
void TakeNetVehicle(ShellApp& app); // it is the one with which he plays from now on
void LeaveGearLab(ShellApp& app);   // whatever he has open there: his page is back on the screen
