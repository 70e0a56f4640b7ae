/** Text fields, and the keyboard on the screen of a TV. */
export const keyboardTexts = {
  showPassword: ['Show password', 'Afficher le mot de passe'],
  hidePassword: ['Hide password', 'Masquer le mot de passe'],
  capitals: ['Capital letters', 'Majuscules'],
  symbols: ['Symbols', 'Symboles'],
  accents: ['Accents', 'Accents'],
  letters: ['Letters', 'Lettres'],
  cursorLeft: ['Cursor to the left', 'Curseur à gauche'],
  cursorRight: ['Cursor to the right', 'Curseur à droite'],
  space: ['Space', 'Espace'],
  erase: ['Erase', 'Effacer'],
  done: ['Done', 'Terminé'],
} as const;
