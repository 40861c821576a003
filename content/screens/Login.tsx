// Screens before the lobby: title, login, server selection and legal texts.

import { Package } from '#screen/elements';
import { documents } from './login/documents';
import { serverSelection } from './login/servers';
import { titleScreen } from './login/titleScreen';

export default (
  <Package name="Login" id="fnuynm0b">
    {titleScreen}
    {serverSelection}
    {documents}
  </Package>
);
