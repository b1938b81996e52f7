// Art.
