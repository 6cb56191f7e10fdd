// The filling of the ground: one picture, repeated without end.
