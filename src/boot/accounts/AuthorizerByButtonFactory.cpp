#include "boot/accounts/AuthorizerByButtonFactory.h"

#include "boot/accounts/AuthorizeFacebook.h"
#include "boot/accounts/AuthorizeGoogle.h"

using namespace SocialPlatformAuthorizations;

ISocialPlatformAuthorizer& AuthorizerByButtonFactory::Get() {
  return AuthorizeGoogle::Instance();
}

ISocialPlatformAuthorizer& AuthorizerByButtonFactory::GetFacebook() {
  return AuthorizeFacebook::Instance();
}
