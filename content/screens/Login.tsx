// Screens before the lobby: title, login, server selection and legal texts.

import { Package } from '#screen/elements';
import { documents } from './login/documents';
import { titleScreen } from './login/titleScreen';
import { zones } from './login/zones';

export default (
  <Package name="Login" id="fnuynm0b">
    {titleScreen}
    {zones}
    {documents}
  </Package>
);
